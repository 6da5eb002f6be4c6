/** The longer side of a photo, in pixels. */
const LONGEST_SIDE = 2048
const QUALITY = 0.88

type Canvas = OffscreenCanvas | HTMLCanvasElement

const toJpeg = (canvas: Canvas): Promise<Blob | null> =>
  'convertToBlob' in canvas
    ? canvas.convertToBlob({ type: 'image/jpeg', quality: QUALITY })
    : new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', QUALITY))

/** Null for what is no picture to this browser. */
export async function drawPhoto(
  file: Blob,
  createCanvas: (width: number, height: number) => Canvas,
): Promise<Blob | null> {
  const picture = await createImageBitmap(file).catch(() => null)
  if (!picture) return null
  const scale = Math.min(1, LONGEST_SIDE / Math.max(picture.width, picture.height))
  const [width, height] = [picture.width, picture.height].map((side) => Math.round(side * scale))
  const canvas = createCanvas(width ?? 0, height ?? 0)
  const context = canvas.getContext('2d')
  if (!context || !('drawImage' in context)) return null
  context.imageSmoothingQuality = 'high'
  context.fillStyle = 'white' // where the picture lets something through
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  return toJpeg(canvas)
}
