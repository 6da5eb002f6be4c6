import {
  prepareZXingModule,
  purgeZXingModule,
  readBarcodes,
  type ReaderOptions,
} from 'zxing-wasm/reader'
import ownFile from 'zxing-wasm/reader/zxing_reader.wasm?url'

export interface DecodedBarcode {
  text: string
  /** The name of its kind, such as "EAN13" or "QRCode". */
  format: string
}

// By itself the library fetches its larger half from a foreign server.
const overrides = { locateFile: () => ownFile }

/** Fetches that half, or fails; the next call tries again. */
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

/** The code of a packaged product, quickly: a camera shows the next picture in a moment. */
export async function decodeRetailBarcode(pixels: ImageData): Promise<DecodedBarcode | undefined> {
  const [code] = await decode(pixels, {
    formats: ['EAN13', 'EAN8', 'UPCA', 'UPCE'],
    tryInvert: false,
    maxNumberOfSymbols: 1,
  })
  return code
}

/** Every code of any kind in a photo. */
export const decodeAnyBarcode = (photo: Blob): Promise<DecodedBarcode[]> => decode(photo)
