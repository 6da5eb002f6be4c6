/*
 * Checks the spreadsheet view that opens beside a client's program. Before each test the client's
 * id is found over the API, and the browser then signs in and opens the table, so the tests start
 * from the same place. One reads, searches and copies cells; the other changes the look of the
 * table and checks what outlives a program change and a reload.
 */
import type { Locator, Page } from '@playwright/test'

import { findClient } from './support/answers'
import { chooseTable, uploadTable } from './support/clientTable'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

// Reading the clipboard from page code, as the copy check does, needs this permission.
test.use({ permissions: ['clipboard-read'] })
test.skip(({ isMobile }) => isMobile, 'a phone has no room for a table beside the editor')

const TRAINER = 'trainer@palvano.test'
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * The exact match matters: without it, the name 'Присед' would also find 'Приседания со штангой'.
 */
const cell = (page: Page, name: string) => page.getByRole('gridcell', { name, exact: true })
const header = (page: Page, name: string) => page.getByRole('columnheader', { name, exact: true })

/**
 * Moves in five steps, so the page receives several move events between press and release, as in a
 * drag by hand.
 */
async function drag(page: Page, from: Locator, to: { x: number; y: number }): Promise<void> {
  await from.hover()
  await page.mouse.down()
  await page.mouse.move(to.x, to.y, { steps: 5 })
  await page.mouse.up()
}

const widthOf = async (element: Locator) => (await element.boundingBox())?.width ?? 0

test.beforeEach(async ({ page, request }) => {
  const trainer = await Session.start(request, TRAINER)
  const id = await findClient(trainer, { searchTerm: 'Ковалёва' })
  await signIn(page, TRAINER)
  await page.goto(`/clients/${id}/program`)
  await button(page, 'Открыть таблицу').click()
})

test('a client’s table is read beside the editor, searched and copied from', async ({ page }) => {
  await expect(cell(page, 'Приседания со штангой')).toBeVisible()
  await expect(button(page, 'Объём (подх./нед.)')).toBeVisible()
  await button(page, 'Верх').click()
  await expect(cell(page, 'Приседания со штангой')).toBeHidden()

  // Makes rows 0 to 299; the last reads '299;Присед;=1+299;2 кг', since 299 % 9 is 2. The formulas
  // differ in each row, which gives the test a unique cell to look for.
  const far = Array.from({ length: 300 }, (_, row) => `${row};Присед;=1+${row};${row % 9} кг`)
  await uploadTable(page, 'Дневник', ['№;Упражнение;Всего;Вес', ...far, '300;Планка;;'].join('\n'))
  await chooseTable(page, 'Дневник')
  await expect(cell(page, '=1+0')).toBeVisible()
  await page.keyboard.press('Control+f')
  await page.keyboard.type('планка')
  // The lower-case term must find the capitalised cell, and the view must scroll there past 300
  // rows.
  await expect(cell(page, 'Планка')).toBeInViewport()
  await page.keyboard.press('Escape')

  const end = await cell(page, '=1+299').boundingBox()
  // The drag starts at the exercise in row 299 and ends 40 pixels below the top edge of its
  // formula cell, in the next row. That selects two rows by two columns, and the empty last cell
  // leaves the trailing tab in the copied text.
  await drag(page, cell(page, 'Присед').last(), { x: (end?.x ?? 0) + 9, y: (end?.y ?? 0) + 40 })
  await page.keyboard.press('Control+c')
  const copied = await page.evaluate(() => navigator.clipboard.readText())
  expect(copied).toBe('Присед\t=1+299\nПланка\t')
})

test('a table keeps its look, and its place while the program is changed', async ({ page }) => {
  await button(page, 'Увеличить').click()
  await button(page, 'A').click()
  const edge = header(page, 'B').getByRole('separator')
  const box = await edge.boundingBox()
  const before = await widthOf(header(page, 'B'))
  await drag(page, edge, { x: (box?.x ?? 0) - 60, y: box?.y ?? 0 })
  // Dragged 60 pixels to the left, the column must lose more than 40, which leaves some slack.
  // Polling allows for a late redraw.
  await expect.poll(() => widthOf(header(page, 'B'))).toBeLessThan(before - 40)

  await page.getByRole('searchbox', { name: 'Поиск в таблице' }).fill('планка')
  await expect(page.getByText('1/1', { exact: true })).toBeVisible()
  await page.getByRole('combobox', { name: 'Режим расписания программы' }).click()
  await page.getByRole('option', { name: 'По частоте' }).click()
  // Waiting for this message makes the second look at 1/1 happen after the program has changed, so
  // it proves that the search was kept.
  await expect(page.getByText('Расписание обновлено')).toBeVisible()
  await expect(page.getByText('1/1', { exact: true })).toBeVisible()

  await page.reload()
  await button(page, 'Открыть таблицу').click()
  await expect(button(page, '125%')).toBeVisible()
  await expect(button(page, 'A')).toHaveAttribute('aria-pressed', 'true')
})
