/*
 * Connects a cell selection model to the grid and turns the selected range into clipboard text.
 * Clicks and keys end in `selectFrom`, which sets the active cell and one range; `readSelection`
 * later maps that range from grid positions to sheet indexes.
 */
import { SlickCellSelectionModel, SlickRange, type SlickGrid } from 'slickgrid'

import { toTabSeparated, type ShownCells } from './cellTexts'
import { ROW_NUMBERS } from './sheetGrid'

/** Selection by mouse and keyboard. A row's number selects the row, a column's letters the column. */
export function selectRanges(grid: SlickGrid): SlickCellSelectionModel {
  const selection = new SlickCellSelectionModel()
  const lastRow = () => grid.getDataLength() - 1
  const lastCell = () => grid.getColumns().length - 1

  function selectFrom(row: number, cell: number, toRow: number, toCell: number): void {
    if (grid.getDataLength() === 0) return
    // The row number column can't take focus, so the active cell starts at the first sheet column.
    // It is set before the range, because the selection model reduces the selection to a newly
    // active cell.
    grid.setActiveCell(row, Math.max(cell, ROW_NUMBERS))
    selection.setSelectedRanges([new SlickRange(row, cell, toRow, toCell)])
    grid.focus()
  }
  const selectAll = () => selectFrom(0, 0, lastRow(), lastCell())

  // Subscribed before the selection model is attached, so that stopping the event also keeps the
  // model's own key handler from running.
  grid.onKeyDown.subscribe((event) => {
    const { code = '', ctrlKey, metaKey } = event.getNativeEvent<KeyboardEvent>() ?? {}
    // `code` is the key's position: with a Russian layout, `key` is another letter.
    const isForAll = code === 'KeyA' && (ctrlKey || metaKey)
    // Without an active cell the arrows have no starting point; the first press only activates the
    // top visible row.
    const isFirstStep = code.startsWith('Arrow') && !grid.getActiveCell()
    if (!isForAll && !isFirstStep) return
    event.stopImmediatePropagation()
    if (isForAll) selectAll()
    else grid.setActiveCell(grid.getVisibleRange().top, ROW_NUMBERS)
  })
  grid.setSelectionModel(selection)
  selection.onSelectedRangesChanged.subscribe((_event, [range]) => {
    if (range && range.toCell < ROW_NUMBERS) selectFrom(range.fromRow, 0, range.toRow, lastCell())
  })
  grid.onClick.subscribe((_event, { row, cell }) => {
    if (cell < ROW_NUMBERS) selectFrom(row, cell, row, lastCell())
  })
  grid.onHeaderClick.subscribe((_event, { column }) => {
    const cell = grid.getColumnIndex(column.id)
    if (cell >= ROW_NUMBERS) selectFrom(0, cell, lastRow(), cell)
    else selectAll()
  })
  return selection
}

/** The selected cells as text for the clipboard; undefined without a selection. */
export function readSelection(
  selection: SlickCellSelectionModel,
  { sheet, rows, columns }: ShownCells,
): string | undefined {
  const [range] = selection.getSelectedRanges()
  if (!range) return undefined
  // Grid cell 0 holds row numbers, so cells 0 to 3 become `slice(0, 3)`. Unclamped, the start of
  // -1 would count from the end.
  return toTabSeparated({
    sheet,
    rows: rows.slice(range.fromRow, range.toRow + 1),
    columns: columns.slice(
      Math.max(range.fromCell - ROW_NUMBERS, 0),
      range.toCell + 1 - ROW_NUMBERS,
    ),
  })
}
