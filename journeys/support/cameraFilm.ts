/*
 * Writes a Y4M video with a single grey frame, and draws an EAN-13 barcode in its middle if a code
 * is given.
 */
import { writeFile } from 'node:fs/promises'

import { writeBarcode } from './barcodeWriter'

const WIDTH = 640
const HEIGHT = 480
const GREY = 170

async function drawCode(code: string, brightness: Buffer): Promise<void> {
  const { symbol } = await writeBarcode(code, { format: 'EAN13', scale: 3 })
  const left = Math.round((WIDTH - symbol.width) / 2)
  const top = Math.round((HEIGHT - symbol.height) / 2)
  for (let row = 0; row < symbol.height; row += 1) {
    const line = symbol.data.subarray(row * symbol.width, (row + 1) * symbol.width)
    // The symbol must fit into the frame, since nothing clips it: a wider row would run on into
    // the next one.
    brightness.set(line, (top + row) * WIDTH + left)
  }
}

/** Creates a film for Chromium's fake camera, with a barcode or with an empty wall. */
export async function shootFilm(path: string, code?: string): Promise<void> {
  const brightness = Buffer.alloc(WIDTH * HEIGHT, GREY)
  if (code) await drawCode(code, brightness)
  // 4:2:0 video has two colour planes of a quarter size each, hence half; 128 means no colour.
  const noColour = Buffer.alloc((WIDTH * HEIGHT) / 2, 128)
  const header = `YUV4MPEG2 W${WIDTH} H${HEIGHT} F30:1 Ip A1:1 C420jpeg\nFRAME\n`
  await writeFile(path, Buffer.concat([Buffer.from(header), brightness, noColour]))
}
