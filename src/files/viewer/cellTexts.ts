import type { ParsedSheet } from '@/domain/attachment'

/** Counted in the sheet, never in what of it is shown. */
export interface CellPlace {
  row: number
  column: number
}

/** What of a sheet is shown, by their places in the sheet. */
export interface ShownCells {
  sheet: ParsedSheet
  rows: readonly number[]
  columns: readonly number[]
}

export const readCell = ({ rows }: ParsedSheet, { row, column }: CellPlace): string =>
  rows[row]?.[column] ?? ''

const LETTERS = 26

/** 0: A, 25: Z, 26: AA. */
export function toColumnLetters(column: number): string {
  const letter = String.fromCodePoint(65 + (column % LETTERS))
  return column < LETTERS ? letter : toColumnLetters(Math.floor(column / LETTERS) - 1) + letter
}

const NUMERIC = /^(?=.*\d)[\s\d.,x×\-+/()кгсеминчуkgsecminhp]{1,40}$/is

/** Also what is lifted, done and held: "80 кг", "3×8-10", "60 sec". */
export const isNumericCell = (text: string): boolean => NUMERIC.test(text.trim())

/** Cells that a spreadsheet takes over one by one. */
export const toTabSeparated = ({ sheet, rows, columns }: ShownCells): string =>
  rows
    .map((row) =>
      columns.map((column) => readCell(sheet, { row, column }).replace(/[\t\n]/g, ' ')).join('\t'),
    )
    .join('\n')
