/*
 * Finds the codes in a photo and reduces them to one result. The platform's detector goes first;
 * if it is missing, fails or finds nothing, the decoder module is loaded and tries the same photo.
 */
import type { DecodedBarcode } from '../barcode/decoder'
import { createPlatformDetector } from '../barcode/platformDetector'
import { classifyScannedCode, type ScannedCode } from './scannedCode'

const FORMATS = ['ean_8', 'ean_13', 'upc_a', 'upc_e', 'code_128', 'data_matrix', 'qr_code']

async function detectCodes(photo: Blob): Promise<DecodedBarcode[]> {
  try {
    const detector = createPlatformDetector(FORMATS)
    const codes = detector ? await detector.detect(await createImageBitmap(photo)) : []
    return codes.map(({ rawValue: text, format }) => ({ text, format }))
  } catch {
    // A failure counts as nothing found, so findCodes goes on to the other decoder, whose own
    // errors do reach the caller.
    return []
  }
}

async function findCodes(photo: Blob): Promise<DecodedBarcode[]> {
  const codes = await detectCodes(photo)
  if (codes.length > 0) return codes
  // Imported only at this point, so the decoder is not loaded for photos the platform can read.
  const { decodeAnyBarcode } = await import('../barcode/decoder')
  return decodeAnyBarcode(photo)
}

/**
 * A payment code takes precedence over others in the photo: such a photo must never leave the device.
 * Rejects when the photo can't be decoded.
 */
export async function classifyBarcodePhoto(photo: Blob): Promise<ScannedCode> {
  const codes = await findCodes(photo)
  const found = codes.map(({ text, format }) => classifyScannedCode(text, format))
  const find = (kind: ScannedCode['kind']) => found.find((code) => code.kind === kind)
  return find('promptpay') ?? find('product') ?? find('non_product_qr') ?? { kind: 'invalid' }
}
