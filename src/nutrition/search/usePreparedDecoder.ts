import { onScopeDispose } from 'vue'

import { whenIdle } from '@/core/idle'

/** Loads the barcode decoder ahead in browsers without a detector of their own. */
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
  whenIdle(() => void prepare().catch(() => undefined)) // a scan tries again and reports the failure
}
