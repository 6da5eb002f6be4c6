import type { ParsedSheet } from '@/domain/attachment'

import type { CellPlace } from './cellTexts'

/** Milliseconds of searching between pauses, short enough for the page to stay responsive. */
const SLICE = 10

const letThePageWork = (): Promise<void> => new Promise((resolve) => setTimeout(resolve))

/** Pauses in between, so that a large sheet doesn't block the page. */
export async function findMatches(
  { rows, columnCount }: ParsedSheet,
  needle: string,
  signal: AbortSignal,
): Promise<CellPlace[]> {
  const matches: CellPlace[] = []
  let began = performance.now()
  for (const [row, cells] of rows.entries()) {
    for (let column = 0; column < columnCount; column += 1) {
      if (cells[column]?.toLowerCase().includes(needle)) matches.push({ row, column })
    }
    if (performance.now() - began < SLICE) continue
    await letThePageWork()
    if (signal.aborted) break
    began = performance.now()
  }
  return matches
}
