/*
 * Finds rows and columns without visible text in a single pass.
 */
import type { ParsedSheet } from '@/domain/attachment'

const isBlank = (cell: string | null | undefined): boolean => !cell || cell.trim() === ''

export function findEmpty({ rows, columnCount }: ParsedSheet) {
  const columns = new Set(Array.from({ length: columnCount }, (_, column) => column))
  const emptyRows = new Set<number>()
  rows.forEach((cells, row) => {
    // A column leaves the set at its first filled cell, so later rows test fewer columns.
    for (const column of columns) if (!isBlank(cells[column])) columns.delete(column)
    if (cells.every(isBlank)) emptyRows.add(row)
  })
  return { rows: emptyRows, columns }
}
