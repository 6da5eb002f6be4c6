/*
 * Hands on writeBarcode after giving the ZXing writer its WebAssembly from the installed package,
 * so importing this module is all the preparation needed.
 */
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

import { prepareZXingModule } from 'zxing-wasm/writer'

const file = fileURLToPath(import.meta.resolve('zxing-wasm/writer/zxing_writer.wasm'))
const { buffer: wasmBinary } = new Uint8Array(readFileSync(file))
prepareZXingModule({ overrides: { wasmBinary } }) // else loaded from a public server

export { writeBarcode } from 'zxing-wasm/writer'
