import { watchDebounced } from '@vueuse/core'
import { readonly, ref } from 'vue'

/** A search text, and the same text once the typing has paused. */
export function useDebouncedSearch(delay = 300) {
  const searchQuery = ref('')
  const debouncedQuery = ref('')
  watchDebounced(searchQuery, (text) => (debouncedQuery.value = text), { debounce: delay })
  return {
    searchQuery,
    debouncedQuery: readonly(debouncedQuery),
    /** For who doesn't wait for the pause. */
    searchNow: () => void (debouncedQuery.value = searchQuery.value),
    /** At once: nobody goes on typing. */
    clear(): void {
      searchQuery.value = ''
      debouncedQuery.value = ''
    },
  }
}

export type DebouncedSearch = ReturnType<typeof useDebouncedSearch>
