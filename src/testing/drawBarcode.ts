/*
 * Draws a barcode in the middle of a plain 1280 × 720 canvas, as input for tests of scanning.
 */
import { prepareZXingModule, writeBarcode, type WriterOptions } from 'zxing-wasm/writer'
import ownFile from 'zxing-wasm/writer/zxing_writer.wasm?url'

// Runs on import, before the first barcode is written, so that the module is loaded from the
// bundled file.
prepareZXingModule({ overrides: { locateFile: () => ownFile } })

/** Draws a photo of a package with a barcode, in the size of a phone camera's picture. */
export async function drawBarcode(
  text: string,
  format: WriterOptions['format'] = 'EAN13',
): Promise<HTMLCanvasElement> {
  const { image } = await writeBarcode(text, { format, scale: 4 })
  // Happens for text that the format can't express, such as letters in an EAN-13.
  if (!image) throw new Error(`No ${format} can say ${text}`)
  const code = await createImageBitmap(image)
  const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 720 })
  const context = canvas.getContext('2d')
  if (!context) throw new Error('No canvas')
  context.fillStyle = '#c8a27a'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(code, (canvas.width - code.width) / 2, (canvas.height - code.height) / 2)
  return canvas
}
