import { ref, watch, type Ref } from 'vue'

import { useImportAiState } from './queries'

/**
 * Polls an import whose dialog was closed, so that its program appears without a reload. Call the returned
 * function when a dialog with a running import closes.
 */
export function useLeftImport(isOpen: Readonly<Ref<boolean>>, whenEnded: () => void): () => void {
  const isLeft = ref(false)
  const { data, dataUpdatedAt } = useImportAiState(isLeft)

  watch(isOpen, (isOpenNow) => {
    if (isOpenNow) isLeft.value = false // the open dialog polls the import itself
  })
  watch(dataUpdatedAt, () => {
    if (!isLeft.value || data.value?.activeImport.hasActiveImport) return
    isLeft.value = false
    whenEnded()
  })
  return () => void (isLeft.value = true)
}
