import { ref, watch } from 'vue'

/** Whether a client's table is shown beside the editor, and which one. */
export function useReferencePane(getClientId: () => string) {
  const isOpen = ref(false)
  const tableId = ref<string | null>(null)
  watch(getClientId, () => (tableId.value = null), { flush: 'sync' })

  return { isOpen, tableId }
}
