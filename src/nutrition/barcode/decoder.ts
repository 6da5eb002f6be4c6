import {
  prepareZXingModule,
  purgeZXingModule,
  readBarcodes,
  type ReaderOptions,
} from 'zxing-wasm/reader'
import ownFile from 'zxing-wasm/reader/zxing_reader.wasm?url'

export interface DecodedBarcode {
  text: string
  /** For example "EAN13" or "QRCode". */
  format: string
}

// By default, the library loads its WebAssembly file from a public server.
const overrides = { locateFile: () => ownFile }

/** Loads the WebAssembly file. After a failure, the next call tries again. */
export async function prepareDecoder(): Promise<void> {
  try {
    await prepareZXingModule({ overrides, fireImmediately: true })
  } catch (error) {
    purgeZXingModule()
    throw error
  }
}

async function decode(
  picture: ImageData | Blob,
  options?: ReaderOptions,
): Promise<DecodedBarcode[]> {
  await prepareDecoder()
  return readBarcodes(picture, options)
}

/** Reads one camera frame, fast rather than thoroughly: another frame follows soon. */
export async function decodeRetailBarcode(pixels: ImageData): Promise<DecodedBarcode | undefined> {
  const [code] = await decode(pixels, {
    formats: ['EAN13', 'EAN8', 'UPCA', 'UPCE'],
    tryInvert: false,
    maxNumberOfSymbols: 1,
  })
  return code
}

/** Finds all codes of all formats in a photo. */
export const decodeAnyBarcode = (photo: Blob): Promise<DecodedBarcode[]> => decode(photo)
