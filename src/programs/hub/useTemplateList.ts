/*
 * Combines a text search and a choice of split into the parameters of a paged query for templates.
 */
import { computed, ref } from 'vue'

import { usePagedQuery } from '@/core/usePagedQuery'
import type { TrainingSplit } from '@/domain/program'
import { useDebouncedSearch } from '@/ui/useDebouncedSearch'

import { useProgramTemplates } from '../queries'
import { PAGE_SIZE } from './pageSize'

/** The searchable, paged list of templates. */
export function useTemplateList() {
  const { searchQuery: text, debouncedQuery } = useDebouncedSearch()
  const splitId = ref<TrainingSplit>()
  // Follows the debounced text, not each key press, while a split applies at once. Text of spaces
  // only is trimmed away and doesn't narrow the list.
  const search = computed(() => ({
    searchTerm: debouncedQuery.value.trim() || undefined,
    splitId: splitId.value,
  }))
  return {
    text,
    splitId,
    isNarrowed: computed(() => Boolean(search.value.searchTerm || search.value.splitId)),
    list: usePagedQuery(useProgramTemplates, search, PAGE_SIZE),
  }
}
