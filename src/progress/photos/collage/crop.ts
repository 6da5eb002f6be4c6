export interface CollageCrop {
  /** The zoom factor; at 1 the photo just covers the frame. */
  scale: number
  /** From -1 (left edge of the photo) to 1 (right edge). */
  offsetX: number
  /** From -1 (top edge) to 1 (bottom edge). */
  offsetY: number
}

export const MAX_COLLAGE_ZOOM = 3

export const DEFAULT_CROP: Readonly<CollageCrop> = { scale: 1, offsetX: 0, offsetY: 0 }

const clamp = (value: number, min: number, max: number): number =>
  Math.min(max, Math.max(min, value))

export const limitCrop = ({ scale, offsetX, offsetY }: CollageCrop): CollageCrop => ({
  scale: clamp(scale, 1, MAX_COLLAGE_ZOOM),
  offsetX: clamp(offsetX, -1, 1),
  offsetY: clamp(offsetY, -1, 1),
})

interface Size {
  width: number
  height: number
}

/** The visible part of an image, in the image's pixels. */
export function computeCollageCrop(
  image: Size,
  frame: Size,
  { scale, offsetX, offsetY }: CollageCrop,
): { x: number; y: number } & Size {
  const ratio = Math.min(image.width / frame.width, image.height / frame.height) / scale
  const width = frame.width * ratio
  const height = frame.height * ratio
  return {
    x: ((1 + offsetX) * (image.width - width)) / 2,
    y: ((1 + offsetY) * (image.height - height)) / 2,
    width,
    height,
  }
}
