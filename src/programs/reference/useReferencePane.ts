import { ref, watch } from 'vue'

/** A client's table beside the editor: whether it is wanted, and which one. */
export function useReferencePane(getClientId: () => string) {
  const isOpen = ref(false)
  const tableId = ref<string | null>(null)
  watch(getClientId, () => (tableId.value = null), { flush: 'sync' })

  return { isOpen, tableId }
}
