import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'

const file = fileURLToPath(import.meta.resolve('zxing-wasm/reader/zxing_reader.wasm'))
const { buffer: wasmBinary } = new Uint8Array(readFileSync(file))
prepareZXingModule({ overrides: { wasmBinary } }) // else loaded from a public server

/** The texts of all codes in a picture. */
export async function readCodes(path: string): Promise<string[]> {
  return (await readBarcodes(new Uint8Array(readFileSync(path)))).map(({ text }) => text)
}
