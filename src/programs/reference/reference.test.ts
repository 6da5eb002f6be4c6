/*
 * Checks in a real browser how a client's spreadsheets are found, opened and shown beside the
 * editor. Before each test the fake service gets working default answers; a test replaces `files`,
 * `list` or `content` before it opens the pane, or between two presses of the retry button. The
 * last test renders the split layout alone and drags its divider with synthetic mouse events.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { h, nextTick, ref } from 'vue'

import { createAppQueryClient } from '@/core/queryClient'
import { startFakeService } from '@/testing/fakeService'

import ProgramReferenceSplit from './ProgramReferenceSplit.vue'
import SpreadsheetReferencePane from './SpreadsheetReferencePane.vue'

let files: string[]
let list: () => unknown
let content: () => unknown

const sheet = (name: string) => ({ name, columnCount: 1, rows: [[`Ячейка ${name}`]] })
const failed = () => new Response(null, { status: 500 })

beforeEach(async () => {
  await page.viewport(1280, 800)
  files = ['План.xlsx']
  list = () => files.map((name) => ({ id: name, title: name, originalFileName: name }))
  content = () => ({ sheets: [sheet('Неделя 1'), sheet('Неделя 2')] })
  // The variables are read at each request, so replacing one in mid-test changes the next answer.
  await startFakeService(({ url }) => (url.endsWith('/content') ? content() : list()))
  // Vitest runs a function returned from `beforeEach` after the test.
  return () => vi.unstubAllGlobals()
})

const tableId = ref<string | null>(null)

function open() {
  // The ref outlives a test, so a choice left from the former one is cleared.
  tableId.value = null
  const pane = () =>
    h('div', { style: 'height: 600px' }, [
      h(SpreadsheetReferencePane, {
        clientId: 'anna',
        tableId: tableId.value,
        'onUpdate:tableId': (id: string | null) => (tableId.value = id),
      }),
    ])
  const queryClient = createAppQueryClient()
  return render(pane, { global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
}

const button = (name: string) => page.getByRole('button', { name, exact: true })

// In the first case the PDF is skipped and the upper-case ending accepted, so two of three files
// count and the second one is opened.
test.each([
  [['Анализы.pdf', 'PROGRAM.XLSX', 'old.csv'], 'PROGRAM.XLSX', '2 таблицы у клиента'],
  [Array.from({ length: 21 }, (_, index) => `${index}.xls`), '0.xls', '21 таблиц у клиента'],
])('the first of the client’s tables is opened', async (names, first, count) => {
  files = names
  await open()
  await expect.element(page.getByText(count)).toBeVisible()
  await expect.element(page.getByRole('gridcell', { name: 'Ячейка Неделя 1' })).toBeVisible()
  expect(tableId.value).toBe(first)
  await button('Неделя 2').click()
  await expect.element(page.getByRole('gridcell', { name: 'Ячейка Неделя 2' })).toBeVisible()
})

test('only what has been loaded is called empty', async () => {
  list = failed
  content = failed
  await open()
  await expect.element(page.getByText('Не удалось загрузить таблицы клиента')).toBeVisible()
  await expect.element(page.getByText('Нет загруженных таблиц')).not.toBeInTheDocument()
  list = () => [{ id: 'a', title: 'План', originalFileName: 'a.csv' }]
  // The list now loads, but the content still fails, so the error moves from the list to the
  // table.
  await button('Повторить').click()
  await expect.element(page.getByText('Не удалось открыть таблицу')).toBeVisible()
  await expect.element(page.getByText('Таблица пуста')).not.toBeInTheDocument()
  content = () => ({ sheets: [] })
  await button('Повторить').click()
  await expect.element(page.getByText('Таблица пуста')).toBeVisible()
})

test.each([
  ['can’t be read', []],
  ['is cut short', [sheet('Неделя 1')]],
])('a file that %s says so', async (_, sheets) => {
  content = () => ({ sheets, warning: 'Файл повреждён' })
  await open()
  await expect.element(page.getByText('Файл повреждён')).toBeVisible()
  // With no sheets at all, the warning has to stand in for the message about an empty table.
  await expect.element(page.getByText('Таблица пуста')).not.toBeInTheDocument()
})

test('the table stands beside the editor where there is room, and what is typed there stays', async () => {
  // One pixel short of the width at which the table appears.
  await page.viewport(1279, 800)
  await render(ProgramReferenceSplit, {
    props: { isOpen: true },
    slots: { left: () => 'Таблица', right: () => h('input', { 'aria-label': 'Заметка' }) },
  })
  const note = page.getByRole('textbox', { name: 'Заметка' })
  await note.fill('Колено')
  await expect.element(page.getByText('Таблица')).not.toBeInTheDocument()
  await page.viewport(1280, 800)
  const table = page.getByText('Таблица')
  await expect.element(table).toBeVisible()
  await expect.element(note).toHaveValue('Колено')

  const divider = page.getByRole('separator')
  // The positions lie near the window's edges, at about 0.4 and 99.6 percent of 1280 pixels, so
  // the width stops at its limits.
  for (const [clientX, share] of [
    [5, '30'],
    [1275, '70'],
  ] as const) {
    divider.element().dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
    window.dispatchEvent(new MouseEvent('mousemove', { clientX }))
    window.dispatchEvent(new MouseEvent('mouseup'))
    await expect.element(divider).toHaveAttribute('aria-valuenow', share)
  }
  // After the release a move must change nothing. The tick gives a wrong change time to render, as
  // the old value would pass at once.
  window.dispatchEvent(new MouseEvent('mousemove', { clientX: 600 }))
  await nextTick()
  await expect.element(divider).toHaveAttribute('aria-valuenow', '70')
})
