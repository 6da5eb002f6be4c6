/**
 * Wraps the browser's own `BarcodeDetector`, of which only the members used here are declared. The
 * class is looked up on `globalThis` at each call, so where it is missing the answer is false or
 * undefined instead of a ReferenceError.
 */
interface Detection {
  rawValue: string
  format: string
}

interface BarcodeDetector {
  detect: (picture: ImageBitmapSource) => Promise<Detection[]>
}

interface BarcodeDetectorClass {
  new (options: { formats: readonly string[] }): BarcodeDetector
  getSupportedFormats?: () => Promise<string[]>
}

const findClass = (): BarcodeDetectorClass | undefined =>
  (globalThis as { BarcodeDetector?: BarcodeDetectorClass }).BarcodeDetector

const PRODUCT_FORMATS = ['ean_13', 'ean_8', 'upc_a', 'upc_e', 'code_128']

/** Some browsers have a `BarcodeDetector` without any format, or with QR codes only. */
export async function canDetectProducts(): Promise<boolean> {
  try {
    const formats = await findClass()?.getSupportedFormats?.()
    // One product format is enough: ['qr_code', 'ean_13'] gives true, ['qr_code'] false, and so
    // does a missing list.
    return formats?.some((format) => PRODUCT_FORMATS.includes(format)) ?? false
  } catch {
    return false
  }
}

/** Undefined in browsers without `BarcodeDetector`. */
export function createPlatformDetector(formats: readonly string[]): BarcodeDetector | undefined {
  const Detector = findClass()
  return Detector && new Detector({ formats })
}
