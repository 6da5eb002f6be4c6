/*
 * Combines the kept view settings, the search and the empty rows and columns into one state for a
 * sheet. The compact setting decides whether the empty indexes are hidden, and `cells` is derived
 * from what remains.
 */
import { computed } from 'vue'

import type { ParsedSheet } from '@/domain/attachment'

import type { ShownCells } from './cellTexts'
import { findEmpty } from './emptiness'
import { useKeptView, ZOOM_STEPS } from './keptView'
import { useSheetSearch } from './useSheetSearch'

/**
 * Keeps original indexes: a count of 4 with 1 hidden gives 0, 2, 3.
 */
const listIndices = (count: number, hidden: ReadonlySet<number>): number[] =>
  Array.from({ length: count }, (_, index) => index).filter((index) => !hidden.has(index))

const NONE: ReadonlySet<number> = new Set()

/** The visible cells, search and view settings of a sheet. */
export function useSpreadsheetViewState(getSheet: () => ParsedSheet, getName: () => string) {
  const state = useKeptView(getName)

  // Depends on the sheet alone, so toggling compact doesn't scan the cells again.
  const empty = computed(() => findEmpty(getSheet()))
  const hidden = computed(() => (state.value.compact ? empty.value : { rows: NONE, columns: NONE }))

  function zoomBy(steps: 1 | -1): void {
    // Past either end the lookup gives undefined and the zoom stays: from 1.25, index 2 + 1 = 3
    // doesn't exist.
    const zoom = ZOOM_STEPS[ZOOM_STEPS.indexOf(state.value.zoom) + steps]
    if (zoom) state.value.zoom = zoom
  }

  return {
    ...useSheetSearch(getSheet),
    state,
    hasEmpty: computed(() => empty.value.rows.size + empty.value.columns.size > 0),
    cells: computed<ShownCells>(() => ({
      sheet: getSheet(),
      rows: listIndices(getSheet().rows.length, hidden.value.rows),
      columns: listIndices(getSheet().columnCount, hidden.value.columns),
    })),
    toggleCompact: () => (state.value.compact = !state.value.compact),
    togglePinFirstColumn: () => (state.value.pinFirstColumn = !state.value.pinFirstColumn),
    zoomIn: () => zoomBy(1),
    zoomOut: () => zoomBy(-1),
    resetZoom: () => (state.value.zoom = 1),
  }
}
