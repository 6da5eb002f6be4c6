/*
 * Connects the search field to the service. The debounced text becomes the query's key, and the
 * answer is turned into groups that outlive a change of text.
 */
import { useQuery } from '@tanstack/vue-query'
import { computed, shallowRef, watch } from 'vue'

import { useDebouncedSearch } from '@/ui/useDebouncedSearch'

import { fetchGlobalSearch } from './api'
import { toSearchGroups, type SearchGroup } from './entries'

const SHORTEST_TEXT = 2

/** Searches after a pause in typing. */
export function useGlobalSearch() {
  const { searchQuery: text, debouncedQuery: wanted } = useDebouncedSearch()
  const isWanted = computed(() => wanted.value.length >= SHORTEST_TEXT)

  const query = useQuery(() => ({
    queryKey: ['search', wanted.value],
    queryFn: ({ signal }) => fetchGlobalSearch(wanted.value, signal),
    select: ({ categories }) => toSearchGroups(categories),
    enabled: isWanted.value,
  }))

  /** The last results are shown until the next answer arrives. */
  const lastGroups = shallowRef<SearchGroup[]>([])
  // After "ан" changes to "анна" there is no data for the new key yet, so the old groups stay. A
  // text under two characters clears them.
  watch([query.data, isWanted], ([groups]) => {
    if (groups || !isWanted.value) lastGroups.value = groups ?? []
  })

  return { text, wanted, isWanted, query, lastGroups }
}
