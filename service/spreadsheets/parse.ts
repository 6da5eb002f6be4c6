import { read } from '@e965/xlsx'

import type { AttachmentContent, ParsedSheet } from '@/domain/attachment'

import { displayCell } from './cells'
import { decodeText, splitCells } from './text'

/** Files may declare millions of rows, or repeat one long text in every cell. */
const MOST_ROWS = 10_000
const MOST_COLUMNS = 200
const MOST_CHARACTERS = 20_000_000

const CUT = 'Таблица очень большая, поэтому показано только её начало.'

/** The texts of a row; undefined for missing cells. */
type Texts = (string | undefined)[]

interface Sheet {
  name: string
  rows: Texts[]
}

const isBlank = (text: string | null | undefined): boolean => !text?.trim()

/** Checks the first bytes, since the library parses any file as a table. */
const isWorkbook = ([first, second]: Uint8Array): boolean =>
  (first === 0x50 && second === 0x4b) || (first === 0xd0 && second === 0xcf)

function readSheets(file: Uint8Array): Sheet[] {
  const text = decodeText(file)
  if (text === null && !isWorkbook(file)) throw new Error('This is neither a workbook nor text')
  const isMarkup = text?.trimStart().startsWith('<')
  if (text !== null && !isMarkup) {
    return [{ name: 'Таблица', rows: splitCells(text, MOST_ROWS + 1) }]
  }

  const workbook = read(text ?? file, {
    type: text === null ? 'array' : 'string',
    dense: true,
    cellDates: true,
    cellFormula: false,
    cellHTML: false,
    cellNF: true,
    sheetRows: MOST_ROWS + 1,
  })
  const isVisible = (_: string, at: number) => !workbook.Workbook?.Sheets?.[at]?.Hidden
  return [...new Set(workbook.SheetNames.filter(isVisible))].map((name) => {
    const cells = Array.from(workbook.Sheets[name]?.['!data'] ?? [])
    return { name, rows: cells.map((row = []) => row.map(displayCell)) }
  })
}

/** Cuts sheets to the limits. `isCut` is true if something was left out. */
function cutSheets(sheets: readonly Sheet[]): { sheets: ParsedSheet[]; isCut: boolean } {
  let room = MOST_CHARACTERS
  let isCut = false

  const cutRow = (texts: Texts): (string | null)[] => {
    const length = texts.findLastIndex((text) => !isBlank(text)) + 1
    const shown = room > 0 ? Math.min(length, MOST_COLUMNS) : 0
    isCut ||= shown < length
    const row = Array.from(texts.slice(0, shown), (text) => text || null)
    room -= row.reduce((sum, text) => sum + (text?.length ?? 0) + 5, 0)
    return row
  }

  const cutSheet = ({ name, rows }: Sheet): ParsedSheet => {
    const shown = rows.slice(0, MOST_ROWS).map(cutRow)
    isCut ||= rows.slice(MOST_ROWS).some((row) => !row.every(isBlank))
    return {
      name,
      rows: shown.slice(0, shown.findLastIndex((row) => row.length > 0) + 1),
      columnCount: shown.reduce((most, row) => Math.max(most, row.length), 0),
    }
  }
  return { sheets: sheets.map(cutSheet), isCut }
}

/** Throws for files that are neither workbooks nor text. */
export function parseSpreadsheet(file: Uint8Array): AttachmentContent {
  const { sheets, isCut } = cutSheets(readSheets(file))
  return isCut ? { sheets, warning: CUT } : { sheets }
}
