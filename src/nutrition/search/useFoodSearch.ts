import { keepPreviousData, useQuery } from '@tanstack/vue-query'
import { computed } from 'vue'

import { useDebouncedSearch } from '@/ui/useDebouncedSearch'

import { foodDiaryApi } from '../foodDiaryApi'
import { useDiaryScope } from '../scope'

const FRESH_FOR = 5 * 60_000

const isLongEnough = (term: string): boolean => term.trim().length >= 2

/** The last results stay until the next answer arrives, and when the field is cleared. */
export function useFoodSearch(isOpen = () => true) {
  const scope = useDiaryScope()
  const {
    searchQuery: term,
    debouncedQuery: debouncedTerm,
    searchNow,
    clear,
  } = useDebouncedSearch()

  const searched = computed<string>((former = '') =>
    isLongEnough(debouncedTerm.value) ? debouncedTerm.value : former,
  )
  const query = useQuery(() => {
    const text = searched.value
    return {
      queryKey: scope.value.keys.search(text),
      queryFn: () => foodDiaryApi(scope.value).searchFoods(text),
      enabled: isOpen() && text !== '',
      staleTime: FRESH_FOR,
      placeholderData: keepPreviousData,
    }
  })
  const { data, isPaused, isPlaceholderData } = query
  const isCurrent = computed(
    () => term.value === searched.value && data.value !== undefined && !isPlaceholderData.value,
  )

  return {
    ...query,
    // Offline, the last results must not look like the answer to the new search.
    data: computed(() => (isPaused.value && isPlaceholderData.value ? undefined : data.value)),
    term,
    searchNow,
    clear,
    canSearch: computed(() => isLongEnough(term.value)),
    /** Whether the results belong to the text in the field. */
    isCurrent,
    /** The search text of the visible results. */
    foundTerm: computed<string>((former) => (isCurrent.value ? searched.value : (former ?? ''))),
  }
}

export type FoodSearch = ReturnType<typeof useFoodSearch>
