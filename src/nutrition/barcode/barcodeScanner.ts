import { isAndroid, isNative } from '@/core/platform'

import { createCameraScan } from './cameraScan'
import { detectorReader, wasmReader } from './frameReaders'
import { canDetectProducts } from './platformDetector'
import { scanWithPlugin } from './pluginScan'
import type { Scan } from './scan'

export interface CameraBarcodeScanner {
  scan: Scan
}

const hasPlugin = (): boolean => isNative() && isAndroid()

/** Whether only the decoder that the application brings along can read codes here. */
export const shouldUseWasmFallback = async (): Promise<boolean> =>
  !hasPlugin() && !(await canDetectProducts())

async function chooseScan(): Promise<Scan> {
  if (hasPlugin()) return scanWithPlugin
  return createCameraScan((await canDetectProducts()) ? detectorReader : wasmReader)
}

/** Scans with the best that the device has. However a scan ends, the camera goes off. */
export async function createBarcodeScanner(): Promise<CameraBarcodeScanner> {
  const scanHere = await chooseScan()
  return {
    async scan(signal, options) {
      if (signal.aborted) return null
      const ending = new AbortController()
      const whole = AbortSignal.any([signal, ending.signal])
      const stopped = new Promise<null>((resolve) => {
        whole.addEventListener('abort', () => resolve(null))
      })
      try {
        return await Promise.race([scanHere(whole, options), stopped])
      } finally {
        ending.abort()
      }
    },
  }
}
