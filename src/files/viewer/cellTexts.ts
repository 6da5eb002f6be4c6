import type { ParsedSheet } from '@/domain/attachment'

/** Indexes within the whole sheet, also when empty rows and columns are hidden. */
export interface CellPlace {
  row: number
  column: number
}

/** The visible rows and columns, by their indexes within the whole sheet. */
export interface ShownCells {
  sheet: ParsedSheet
  rows: readonly number[]
  columns: readonly number[]
}

export const readCell = ({ rows }: ParsedSheet, { row, column }: CellPlace): string =>
  rows[row]?.[column] ?? ''

const LETTERS = 26

/** Column letters by index: 0 is A, 25 is Z, 26 is AA. */
export function toColumnLetters(column: number): string {
  const letter = String.fromCodePoint(65 + (column % LETTERS))
  return column < LETTERS ? letter : toColumnLetters(Math.floor(column / LETTERS) - 1) + letter
}

const NUMERIC = /^(?=.*\d)[\s\d.,x×\-+/()кгсеминчуkgsecminhp]{1,40}$/is

/** Numbers with units and sets count as numeric: "80 кг", "3×8-10", "60 sec". */
export const isNumericCell = (text: string): boolean => NUMERIC.test(text.trim())

/** Tab-separated text, which spreadsheet programs paste into separate cells. */
export const toTabSeparated = ({ sheet, rows, columns }: ShownCells): string =>
  rows
    .map((row) =>
      columns.map((column) => readCell(sheet, { row, column }).replace(/[\t\n]/g, ' ')).join('\t'),
    )
    .join('\n')
