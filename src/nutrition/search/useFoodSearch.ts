import { keepPreviousData, useQuery } from '@tanstack/vue-query'
import { computed } from 'vue'

import { useDebouncedSearch } from '@/ui/useDebouncedSearch'

import { foodDiaryApi } from '../foodDiaryApi'
import { useDiaryScope } from '../scope'

const FRESH_FOR = 5 * 60_000

const isLongEnough = (term: string): boolean => term.trim().length >= 2

/** The last results stay until the next answer arrives. */
export function useFoodSearch() {
  const scope = useDiaryScope()
  const {
    searchQuery: term,
    debouncedQuery: debouncedTerm,
    searchNow,
    clear,
  } = useDebouncedSearch()

  const query = useQuery(() => {
    const searched = debouncedTerm.value
    return {
      queryKey: scope.value.keys.search(searched),
      queryFn: () => foodDiaryApi(scope.value).searchFoods(searched),
      enabled: isLongEnough(searched),
      staleTime: FRESH_FOR,
      placeholderData: keepPreviousData,
    }
  })
  const { data, isPaused, isPlaceholderData } = query
  const isCurrent = computed(
    () =>
      term.value === debouncedTerm.value && data.value !== undefined && !isPlaceholderData.value,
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
    foundTerm: computed<string>((former) =>
      isCurrent.value ? debouncedTerm.value : (former ?? ''),
    ),
  }
}

export type FoodSearch = ReturnType<typeof useFoodSearch>
