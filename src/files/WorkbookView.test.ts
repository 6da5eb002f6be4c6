/*
 * Checks the view of a whole file: the message for a file without sheets, the buttons that switch
 * sheets, and the column widths kept for each sheet. `sheet` builds the data and `open` mounts the
 * view under one storage key.
 */
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h } from 'vue'

import type { AttachmentContent, ParsedSheet } from '@/domain/attachment'

import WorkbookView from './WorkbookView.vue'

beforeEach(async () => {
  await page.viewport(1280, 800)
  localStorage.clear()
})

/**
 * The first row sets the column count, so a sheet without rows has 0 columns.
 */
const sheet = (name: string, rows: ParsedSheet['rows'] = [['Жим', '80']]): ParsedSheet => ({
  name,
  rows,
  columnCount: rows[0]?.length ?? 0,
})

const open = (content: AttachmentContent) =>
  render(() =>
    h('div', { style: 'height: 500px; display: flex' }, [
      h(WorkbookView, { content, storageKey: 'file', emptyText: 'Файл пуст' }),
    ]),
  )

const tab = (name: string) => page.getByRole('button', { name, exact: true })
const header = (name: string) => page.getByRole('columnheader', { name, exact: true })
const widthOf = (name: string) => header(name).element().getBoundingClientRect().width

test.each([
  ['nothing in it', {}, 'Файл пуст'],
  ['a lock', { warning: 'Файл защищён паролем' }, 'Файл защищён паролем'],
])('a file with %s says so', async (_, about, text) => {
  await open({ sheets: [], ...about })
  await expect.element(page.getByText(text, { exact: true })).toBeVisible()
  // Compares the text of the entire page, so no sheet buttons or toolbar may appear beside the
  // message.
  expect(document.body.textContent?.trim()).toBe(text)
})

test('each sheet tells its size, and an empty one that it is', async () => {
  await open({ sheets: [sheet('Май'), sheet('Июнь', [])] })
  await expect.element(tab('Май')).toHaveAccessibleDescription('Май — 1 строка, 2 колонки')
  await expect.element(tab('Май')).toHaveAttribute('aria-pressed', 'true')
  await tab('Июнь').click()
  await expect.element(page.getByText('Лист пуст')).toBeVisible()
})

test('columns keep the width to which they were dragged, each sheet its own', async () => {
  await open({ sheets: [sheet('Май'), sheet('Июнь')] })
  const edge = header('A').getByRole('separator')
  await expect.element(edge).toBeInTheDocument()
  const before = widthOf('A')
  await userEvent.dragAndDrop(edge, header('B'))
  // Dragging the edge onto the next header must widen the column by more than 20 px, which rules
  // out mere rounding.
  await expect.poll(() => widthOf('A')).toBeGreaterThan(before + 20)
  const dragged = widthOf('A')
  await tab('Июнь').click()
  // Both sheets have the same cells, so the untouched one should show the width measured before
  // dragging.
  await expect.poll(() => widthOf('A')).toBe(before)
  await tab('Май').click()
  await expect.poll(() => widthOf('A')).toBe(dragged)
  await tab('Увеличить').click()
  await expect.element(tab('125%')).toBeVisible()
  // Zooming must leave a dragged width as it is.
  expect(widthOf('A')).toBe(dragged)
})
