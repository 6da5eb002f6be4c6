import { refDebounced } from '@vueuse/core'
import { ref } from 'vue'

/** A search text, and the same text once the typing has paused. */
export function useDebouncedSearch(delay = 300) {
  const searchQuery = ref('')
  return {
    searchQuery,
    debouncedQuery: refDebounced(searchQuery, delay),
    clear(): void {
      searchQuery.value = ''
    },
  }
}
