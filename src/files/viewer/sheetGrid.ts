import { SlickAutoTooltips, SlickGrid, type Column } from 'slickgrid'

import { isNumericCell, readCell, toColumnLetters, type ShownCells } from './cellTexts'
import type { SpreadsheetViewState } from './keptView'

export type GridLook = Pick<SpreadsheetViewState, 'zoom' | 'pinFirstColumn' | 'widths'>

/** The number of columns before the sheet's own ones. */
export const ROW_NUMBERS = 1

export const toColumnId = (column: number): string => `c${column}`

/** The tab key reaches only the cells; arrow keys lead from there to headers. */
const NO_STOP = { tabindex: -1 }

const ROW_HEIGHT = 32
const FIRST_COLUMN_WIDTH = 200
const COLUMN_WIDTH = 160

function createRowNumbers({ rows }: ShownCells, zoom: number): Column {
  const digits = Math.max(String((rows.at(-1) ?? 0) + 1).length, 2)
  return {
    id: 'row-numbers',
    field: '',
    name: '№',
    width: Math.round((16 + 9 * digits) * zoom),
    cssClass: 'row-number',
    focusable: false,
    resizable: false,
    headerCellAttrs: NO_STOP,
    formatter: (position) => String((rows[position] ?? 0) + 1),
  }
}

/** A read-only grid with column letters and row numbers. */
export function createSheetGrid(
  container: HTMLElement,
  getCells: () => ShownCells,
  getLook: () => GridLook,
  isMatch: (text: string) => boolean,
) {
  const data = {
    getLength: () => getCells().rows.length,
    getItem: (position: number) => getCells().sheet.rows[getCells().rows[position] ?? 0],
    getItemMetadata: () => null,
  }

  const format = (column: number) => (position: number) => {
    const { sheet, rows } = getCells()
    const text = readCell(sheet, { row: rows[position] ?? 0, column })
    const classes = [isNumericCell(text) && 'numeric', isMatch(text) && 'match']
    return { text, addClasses: classes.filter(Boolean).join(' ') }
  }

  function listColumns(): Column[] {
    const { widths, zoom } = getLook()
    const cells = getCells().columns.map((column, position) => ({
      id: toColumnId(column),
      field: '',
      name: toColumnLetters(column),
      headerCellAttrs: NO_STOP,
      width: widths[toColumnId(column)] ?? (position === 0 ? FIRST_COLUMN_WIDTH : COLUMN_WIDTH),
      formatter: format(column),
    }))
    return [createRowNumbers(getCells(), zoom), ...cells]
  }

  const getOptions = () => ({
    rowHeight: Math.round(ROW_HEIGHT * getLook().zoom),
    pinning: { columns: { left: getLook().pinFirstColumn ? ROW_NUMBERS : 0 } },
  })

  const grid = new SlickGrid(container, data, listColumns(), {
    ...getOptions(),
    skipPinningValidation: true, // else the library refuses pinned columns wider than the window
    enableColumnReorder: false,
    enableHtmlRendering: false,
    emulatePagingWhenScrolling: false,
  })
  const scrollbar = container.querySelector('.slick-docking-horizontal-scroller')
  scrollbar?.setAttribute('tabindex', '-1')
  scrollbar?.setAttribute('aria-hidden', 'true')
  // The library's focusable helper elements aren't allowed as children of a grid role.
  for (const stop of container.querySelectorAll(':scope > [tabindex]')) {
    stop.setAttribute('role', 'rowgroup')
  }
  grid.registerPlugin(new SlickAutoTooltips({ enableForHeaderCells: false }))

  return {
    grid,
    /** Call this after changes of cells or appearance; `topRow` stays at the top. */
    update(topRow: number): void {
      grid.setOptions(getOptions(), true, true)
      grid.setColumns(listColumns())
      grid.updateRowCount()
      grid.invalidate()
      grid.scrollRowToTop(
        Math.max(
          getCells().rows.findLastIndex((row) => row <= topRow),
          0,
        ),
      )
    },
  }
}
