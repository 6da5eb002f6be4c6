export interface PhotoSize {
  /** In pixels. Smaller photos aren't enlarged. */
  longestSide: number
  /** Width times height. */
  mostPixels?: number
  shortestSide?: number
  /** The JPEG quality from 0 to 1. */
  quality: number
  /** Keeps transparency, e.g. of a logo. */
  isTransparent?: boolean
}

type Canvas = OffscreenCanvas | HTMLCanvasElement

const toFile = (canvas: Canvas, type: string, quality: number): Promise<Blob | null> =>
  'convertToBlob' in canvas
    ? canvas.convertToBlob({ type, quality })
    : new Promise((resolve) => canvas.toBlob(resolve, type, quality))

/** Null if the browser can't decode the file. */
export async function drawPhoto(
  file: Blob,
  { longestSide, mostPixels = Infinity, shortestSide = 1, quality, isTransparent }: PhotoSize,
  createCanvas: (width: number, height: number) => Canvas,
): Promise<Blob | null> {
  const picture = await createImageBitmap(file).catch(() => null)
  if (!picture) return null
  const { width, height } = picture
  const scale = Math.min(
    1,
    longestSide / Math.max(width, height),
    Math.sqrt(mostPixels / (width * height)),
  )
  const fit = (side: number) => Math.max(shortestSide, Math.round(side * scale))
  const canvas = createCanvas(fit(width), fit(height))
  const context = canvas.getContext('2d')
  if (!context || !('drawImage' in context)) return null
  context.imageSmoothingQuality = 'high'
  if (!isTransparent) {
    context.fillStyle = 'white' // for transparent parts, which JPEG would turn black
    context.fillRect(0, 0, canvas.width, canvas.height)
  }
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  return toFile(canvas, isTransparent ? 'image/png' : 'image/jpeg', quality)
}
