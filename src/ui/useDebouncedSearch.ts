import { watchDebounced } from '@vueuse/core'
import { readonly, ref } from 'vue'

/** A search text and a copy that follows after a pause in typing. */
export function useDebouncedSearch(delay = 300) {
  const searchQuery = ref('')
  const debouncedQuery = ref('')
  watchDebounced(searchQuery, (text) => (debouncedQuery.value = text), { debounce: delay })
  return {
    searchQuery,
    debouncedQuery: readonly(debouncedQuery),
    /** Searches without waiting for the pause. */
    searchNow: () => void (debouncedQuery.value = searchQuery.value),
    /** Clears both texts at once. */
    clear(): void {
      searchQuery.value = ''
      debouncedQuery.value = ''
    },
  }
}

export type DebouncedSearch = ReturnType<typeof useDebouncedSearch>
