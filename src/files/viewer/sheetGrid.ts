import { SlickAutoTooltips, SlickGrid, type Column } from 'slickgrid'

import { isNumericCell, readCell, toColumnLetters, type ShownCells } from './cellTexts'

export interface GridLook {
  zoom: number
  pinFirstColumn: boolean
  /** Of columns that were dragged, by their places in the sheet. */
  widths: ReadonlyMap<number, number>
  isMatch: (text: string) => boolean
}

/** Before the sheet's own columns. */
export const ROW_NUMBERS = 1

const ROW_HEIGHT = 32
const FIRST_COLUMN_WIDTH = 200
const COLUMN_WIDTH = 160

function listColumns(
  { sheet, rows, columns }: ShownCells,
  { zoom, widths, isMatch }: GridLook,
): Column[] {
  const lastNumber = String((rows.at(-1) ?? 0) + 1)
  const rowNumbers: Column = {
    id: 'row-numbers',
    field: '',
    width: Math.round((16 + 9 * Math.max(lastNumber.length, 2)) * zoom),
    cssClass: 'row-number',
    focusable: false,
    resizable: false,
    formatter: (position) => String((rows[position] ?? 0) + 1),
  }
  const format = (column: number) => (position: number) => {
    const text = readCell(sheet, { row: rows[position] ?? 0, column })
    const classes = [isNumericCell(text) && 'numeric', isMatch(text) && 'match']
    return { text, addClasses: classes.filter(Boolean).join(' ') }
  }
  const cells = columns.map((column, position) => ({
    id: `c${column}`,
    field: '',
    name: toColumnLetters(column),
    width: widths.get(column) ?? (position === 0 ? FIRST_COLUMN_WIDTH : COLUMN_WIDTH),
    formatter: format(column),
  }))
  return [rowNumbers, ...cells]
}

/** A spreadsheet to read: plain text under letters and beside numbers. */
export function createSheetGrid(
  container: HTMLElement,
  cells: ShownCells,
  look: GridLook,
): SlickGrid {
  const { sheet, rows } = cells
  const data = {
    getLength: () => rows.length,
    getItem: (position: number) => sheet.rows[rows[position] ?? 0],
    getItemMetadata: () => null,
  }
  const grid = new SlickGrid(container, data, listColumns(cells, look), {
    rowHeight: Math.round(ROW_HEIGHT * look.zoom),
    pinning: { columns: { left: look.pinFirstColumn ? ROW_NUMBERS : 0 } },
    skipPinningValidation: true, // a wide pinned column can be made narrower
    enableColumnReorder: false,
    enableHtmlRendering: false,
    emulatePagingWhenScrolling: false,
  })
  grid.registerPlugin(new SlickAutoTooltips({ enableForHeaderCells: false }))
  return grid
}
