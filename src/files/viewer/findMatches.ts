/*
 * Searches a sheet in slices and stops between rows when aborted, returning what it has so far, so
 * callers must check the signal.
 */
import { inSlices } from '@/core/inSlices'
import type { ParsedSheet } from '@/domain/attachment'

import type { CellPlace } from './cellTexts'

/** Finds the cells that contain the text, row by row. */
export async function findMatches(
  { rows, columnCount }: ParsedSheet,
  needle: string,
  signal: AbortSignal,
): Promise<CellPlace[]> {
  const matches: CellPlace[] = []
  for await (const [row, cells] of inSlices(rows.entries())) {
    if (signal.aborted) break
    for (let column = 0; column < columnCount; column += 1) {
      // The needle must be in lower case already.
      if (cells[column]?.toLowerCase().includes(needle)) matches.push({ row, column })
    }
  }
  return matches
}
