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

/** True when the browser has no barcode detector that knows product codes. */
export const shouldUseWasmFallback = async (): Promise<boolean> =>
  !hasPlugin() && !(await canDetectProducts())

const choosePageScan = async (): Promise<Scan> =>
  createCameraScan((await canDetectProducts()) ? detectorReader : wasmReader)

/** The plugin's scanner is a part of the system that some phones lack; the page then scans itself. */
const scanInShell: Scan = async (signal, options) => {
  try {
    return await scanWithPlugin(signal, options)
  } catch (error) {
    const isRefused = error instanceof DOMException && error.name === 'NotAllowedError'
    if (signal.aborted || isRefused) throw error
    return (await choosePageScan())(signal, options)
  }
}

const chooseScan = async (): Promise<Scan> => (hasPlugin() ? scanInShell : choosePageScan())

/** Takes the device's best reader. The camera is released however a scan ends. */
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
