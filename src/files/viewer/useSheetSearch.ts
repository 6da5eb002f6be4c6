/*
 * Searches the sheet for the debounced text and tracks which match is active. A change of text or
 * sheet starts a new search through `findMatches` and aborts the one before; stepping moves
 * through the finished list.
 */
import { computed, ref, shallowRef, watch } from 'vue'

import type { ParsedSheet } from '@/domain/attachment'
import { useDebouncedSearch } from '@/ui/useDebouncedSearch'

import type { CellPlace } from './cellTexts'
import { findMatches } from './findMatches'

export function useSheetSearch(getSheet: () => ParsedSheet) {
  const { searchQuery, debouncedQuery } = useDebouncedSearch(150)
  const needle = computed(() => debouncedQuery.value.trim().toLowerCase())

  /** The matching cells; null while the search field is empty. */
  const matches = shallowRef<readonly CellPlace[] | null>(null)
  const activeIndex = ref(0)

  watch([needle, getSheet], async ([text, sheet], _former, onCleanup) => {
    const overtaken = new AbortController()
    onCleanup(() => overtaken.abort())
    const found = text ? await findMatches(sheet, text, overtaken.signal) : null
    // An aborted search returns a partial list, which must not replace the newer result.
    if (overtaken.signal.aborted) return
    matches.value = found
    activeIndex.value = 0
  })

  function step(by: number): void {
    const count = matches.value?.length
    // Adding `count` keeps the remainder from going negative: with 3 matches, stepping back from 0
    // gives (0 - 1 + 3) % 3 = 2.
    if (count) activeIndex.value = (activeIndex.value + by + count) % count
  }

  return {
    searchQuery,
    needle,
    matchCount: computed(() => matches.value?.length ?? null),
    activeIndex,
    activeMatch: computed(() => matches.value?.[activeIndex.value] ?? null),
    nextMatch: () => step(1),
    previousMatch: () => step(-1),
  }
}
