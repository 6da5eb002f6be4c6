import { ref, watch, type Ref } from 'vue'

import { useImportAiState } from './queries'

/**
 * The program of an import that went on when its dialog was closed is to appear by itself. Returns
 * the function that tells of such an import.
 */
export function useLeftImport(isOpen: Readonly<Ref<boolean>>, whenEnded: () => void): () => void {
  const isLeft = ref(false)
  const { data, dataUpdatedAt } = useImportAiState(isLeft)

  watch(isOpen, (isOpenNow) => {
    if (isOpenNow) isLeft.value = false // the dialog follows it again
  })
  watch(dataUpdatedAt, () => {
    if (!isLeft.value || data.value?.activeImport.hasActiveImport) return
    isLeft.value = false
    whenEnded()
  })
  return () => void (isLeft.value = true)
}
