import { readFile, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'

import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'

const WIDTH = 640
const HEIGHT = 480
const GREY = 170

const encoderFile = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm')

/** Makes a film that Chromium can play as its camera: the code of a product, held still. */
export async function filmBarcode(code: string, path: string): Promise<void> {
  const wasmBinary = Uint8Array.from(await readFile(encoderFile)).buffer
  prepareZXingModule({ overrides: { wasmBinary } })
  const { symbol } = await writeBarcode(code, { format: 'EAN13', scale: 3 })

  const brightness = Buffer.alloc(WIDTH * HEIGHT, GREY)
  const left = Math.round((WIDTH - symbol.width) / 2)
  const top = Math.round((HEIGHT - symbol.height) / 2)
  for (let row = 0; row < symbol.height; row += 1) {
    const line = symbol.data.subarray(row * symbol.width, (row + 1) * symbol.width)
    brightness.set(line, (top + row) * WIDTH + left)
  }
  const noColour = Buffer.alloc((WIDTH * HEIGHT) / 2, 128)
  const header = `YUV4MPEG2 W${WIDTH} H${HEIGHT} F30:1 Ip A1:1 C420jpeg\nFRAME\n`
  await writeFile(path, Buffer.concat([Buffer.from(header), brightness, noColour]))
}
