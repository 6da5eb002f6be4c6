import { getNativeBarcodeScanner } from '@/core/nativeBarcodeScanner'

import type { Scan } from './scan'

const FORMATS = ['EAN_8', 'EAN_13', 'UPC_A', 'UPC_E', 'ITF', 'CODE_128']

/** The error's message if the person has closed the camera view. */
const CLOSED = 'scan canceled.'

/** Scans in the Android application, which shows its own camera view over the page. */
export const scanWithPlugin: Scan = async (signal) => {
  const startedAt = performance.now()
  const plugin = getNativeBarcodeScanner()
  const { camera } = await plugin.requestPermissions()
  if (signal.aborted) return null
  if (camera !== 'granted' && camera !== 'limited') {
    throw new DOMException('No permission for the camera', 'NotAllowedError')
  }
  signal.addEventListener('abort', () => {
    plugin.stopScan().catch(() => undefined) // it may have closed by itself
  })
  const { barcodes } = await plugin.scan({ formats: FORMATS }).catch((error: unknown) => {
    if (error instanceof Error && error.message === CLOSED) return { barcodes: [] }
    throw error
  })
  const rawValue = barcodes.map((barcode) => barcode.rawValue).find(Boolean)
  const elapsedMs = Math.round(performance.now() - startedAt)
  return rawValue ? { rawValue, source: 'native-plugin', attempts: 1, elapsedMs } : null
}
