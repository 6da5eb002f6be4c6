/*
 * Drives the spreadsheet viewer in a real browser: search, compact view, remembered settings,
 * copying and touch scrolling. `open` mounts it in a box of fixed size, and the small locator
 * helpers find its buttons and cells by exact text. `PLAN` supplies the awkward cells that several
 * tests share.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h } from 'vue'

import type { ParsedSheet } from '@/domain/attachment'
import AppToaster from '@/ui/AppToaster.vue'

import SpreadsheetViewer from './SpreadsheetViewer.vue'

// The viewer keeps its settings in `localStorage`, so they would leak into the next test; the
// fixed window size gives the viewport checks a known frame.
beforeEach(async () => {
  await page.viewport(1280, 800)
  localStorage.clear()
})

/**
 * The toaster is mounted beside the viewer because the copy tests read its messages.
 */
const open = (sheet: Partial<ParsedSheet>, storageKey?: string) =>
  render(() => [
    h('div', { style: 'height: 500px; width: 700px' }, [
      h(SpreadsheetViewer, {
        sheet: { name: 'Лист', columnCount: 4, rows: [], ...sheet },
        storageKey,
      }),
    ]),
    h(AppToaster),
  ])

const button = (name: string) => page.getByRole('button', { name, exact: true })
const cell = (text: string) => page.getByRole('gridcell', { name: text, exact: true })
/**
 * A function, so that `expect.poll` reads the headers anew on each try.
 */
const letters = () =>
  page
    .getByRole('columnheader')
    .elements()
    .map((header) => header.textContent)

/**
 * Row 2 is empty and shorter than the four columns, and column B holds nothing but a blank and
 * `null`. The other cells look like a formula or markup, or contain a tab and a line break.
 */
const PLAN: ParsedSheet['rows'] = [
  ['Жим', ' ', '=2+2', '80 кг'],
  [],
  ['<b>Тяга</b>', null, 'спина\tпрямо\nвсегда', ''],
]

/**
 * Replaces the write to the system clipboard, so a test can inspect the text or make the write
 * fail.
 */
function watchClipboard() {
  return vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
}

test('the search leads to far matches, round and round', async () => {
  // The remainder is 50 for rows 50, 450 and 850, which gives three matches, all in a column far
  // to the right.
  const rows = Array.from({ length: 900 }, (_, row) =>
    Array.from({ length: 30 }, (_, column) =>
      row % 400 === 50 && column === 28 ? `Колено ${row}` : 'x',
    ),
  )
  await open({ rows, columnCount: 30 })
  const field = page.getByRole('searchbox', { name: 'Поиск в таблице' })
  await userEvent.keyboard('{Control>}f{/Control}')
  await expect.element(field).toHaveFocus()
  // Neither the blanks around the word nor its capitals may affect the search.
  await userEvent.keyboard(' КОЛЕНО ')
  await expect.element(page.getByText('1/3')).toBeVisible()
  await expect.element(cell('Колено 50')).toBeInViewport()
  // Stepping back from the first match wraps to the third, and the next step forward wraps to the
  // first again.
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}')
  await expect.element(page.getByText('3/3')).toBeVisible()
  await expect.element(cell('Колено 850')).toBeInViewport()
  await button('Следующее совпадение').click()
  await expect.element(cell('Колено 50')).toBeInViewport()

  await field.fill('плечо')
  await expect.element(page.getByText('0', { exact: true })).toBeVisible()
  await expect.element(button('Следующее совпадение')).toBeDisabled()
})

test('a match comes into the window, also of a table that reaches below it', async () => {
  // The window is now lower than the viewer's 500 px box, so scrolling inside the table is not
  // enough to show the last row; ratio 1 requires the whole cell to be visible.
  await page.viewport(1280, 400)
  await open({ rows: Array.from({ length: 12 }, (_, row) => [`Планка ${row}`]), columnCount: 1 })
  await userEvent.keyboard('{Control>}f{/Control}планка 11')
  await expect.element(cell('Планка 11')).toBeInViewport({ ratio: 1 })
})

test('the compact view leaves out what is empty, and keeps each address', async () => {
  await open({ rows: PLAN }, 'plan')
  await button('Компакт').click()
  // Column B disappears although one of its cells holds a blank, and the other columns keep their
  // letters.
  await expect.poll(letters).toEqual(['№', 'A', 'C', 'D'])
  await expect.element(page.getByText('Строк 2')).toBeVisible()
  // The empty row is hidden, yet this one, shown second, is still addressed as row 3.
  await cell('<b>Тяга</b>').click()
  await expect.element(page.getByText('A3', { exact: true })).toBeVisible()
})

test('how a sheet is shown is kept for it alone, and damage does no harm', async () => {
  const first = await open({ rows: PLAN }, 'one')
  await button('Увеличить').click()
  await button('A').click()
  // After unmounting, the next viewer can know the zoom and the pressed button only from what was
  // stored under "one".
  await first.unmount()
  const again = await open({ rows: PLAN }, 'one')
  await expect.element(button('125%')).toBeVisible()
  await expect.element(button('A')).toHaveAttribute('aria-pressed', 'true')
  await again.unmount()

  // JSON that breaks off in the middle must lead to the default zoom, not to an error.
  localStorage.setItem('spreadsheet-viewer:two', '[{"zoom":')
  await open({ rows: PLAN }, 'two')
  await expect.element(button('100%')).toBeVisible()
})

test('the whole table is copied as plain cells', async () => {
  const copied = watchClipboard()
  await open({ rows: PLAN })
  await button('Копировать').click()
  await expect.element(page.getByText('Скопировано 3 × 4')).toBeVisible()
  // The empty row is filled up to four cells, hence its three tabs. The tab and line break inside
  // a cell become spaces, as they would otherwise split it on pasting.
  expect(copied).toHaveBeenCalledWith(
    'Жим\t \t=2+2\t80 кг\n\t\t\t\n<b>Тяга</b>\t\tспина прямо всегда\t',
  )
  copied.mockRejectedValue(new Error())
  await button('Копировать').click()
  await expect.element(page.getByText('Не удалось скопировать в буфер')).toBeVisible()
})

// The first case extends the selection from C1 to D3. In the second, `[KeyA]` names the physical
// key, so the shortcut may not depend on the letter that the layout produces.
test.each([
  [
    'a range',
    ['{Shift>}{ArrowRight}{ArrowDown}{ArrowDown}{/Shift}'],
    '=2+2\t80 кг\n\t\nспина прямо всегда\t',
  ],
  [
    'everything, on a Russian keyboard',
    ['{Control>}[KeyA]{/Control}'],
    'Жим\t \t=2+2\t80 кг\n\t\t\t\n<b>Тяга</b>\t\tспина прямо всегда\t',
  ],
])('%s is copied as cells', async (_, keys, expected) => {
  await open({ rows: PLAN })
  await cell('=2+2').click()
  for (const key of keys) await userEvent.keyboard(key)
  const clipboardData = new DataTransfer()
  // The event brings its own `DataTransfer`, so the test can read what the viewer's copy handler
  // put there.
  document.activeElement?.dispatchEvent(
    new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }),
  )
  expect(clipboardData.getData('text/plain')).toBe(expected)
})

// A value of 30 characters is quoted in the message, one of 31 is not; the clipboard gets the full
// text in both cases.
test.each([
  ['п'.repeat(30), `Скопировано: ${'п'.repeat(30)}`],
  ['п'.repeat(31), 'Значение ячейки скопировано'],
])('a cell is copied by itself', async (text, answer) => {
  const copied = watchClipboard()
  await open({ rows: [[text]] })
  await cell(text).click()
  await button('Скопировать значение ячейки').click()
  await expect.element(page.getByText(answer)).toBeVisible()
  expect(copied).toHaveBeenCalledWith(text)
})

test('a finger scrolls the cells sideways, and taps one', async () => {
  await open({
    rows: [Array.from({ length: 12 }, (_, column) => `Подход ${column}`)],
    columnCount: 12,
  })
  const first = cell('Подход 0').element()
  const touch = new Touch({ identifier: 1, target: first })
  // Has to be cancelable: otherwise `defaultPrevented` would stay false whatever the viewer did,
  // and the check would prove nothing.
  const start = new TouchEvent('touchstart', { touches: [touch], bubbles: true, cancelable: true })
  first.dispatchEvent(start)
  expect(start.defaultPrevented, 'the browser goes on with it').toBe(false)

  const point = (type: string, clientX: number) =>
    first.dispatchEvent(
      new PointerEvent(type, { pointerType: 'touch', isPrimary: true, bubbles: true, clientX }),
    )
  // The finger moves 1200 px to the left, which must bring column 8 into view.
  point('pointerdown', 600)
  point('pointermove', -600)
  point('pointercancel', -600)
  await expect.element(cell('Подход 8')).toBeInViewport()
})
