import { onScopeDispose } from 'vue'

import { whenIdle } from '@/core/idle'

/** Fetches what reads barcodes before a scan needs it, on devices that can't read them by themselves. */
export function usePreparedDecoder(): void {
  let isWanted = true
  onScopeDispose(() => (isWanted = false))

  async function prepare(): Promise<void> {
    if (!isWanted || navigator.connection?.saveData) return
    const { shouldUseWasmFallback } = await import('../barcode/barcodeScanner')
    if (!(await shouldUseWasmFallback()) || !isWanted) return
    const { prepareDecoder } = await import('../barcode/decoder')
    if (isWanted) await prepareDecoder()
  }
  whenIdle(() => void prepare().catch(() => undefined)) // a scan tries again, and tells
}
