/*
 * Drives the pager through a list held in a reactive object, and checks when its buttons exist,
 * when they are disabled and where the focus goes.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { reactive } from 'vue'

import PageTurner from './PageTurner.vue'

test('pages are turned between the first and the last one, and the keyboard stays there', async () => {
  const list = reactive({
    page: 1,
    totalPages: 1,
    paginationInfo: 'Показано 1–20 из 40',
    setPage: (page: number) => void (list.page = page),
  })
  const screen = await render(PageTurner, { props: { list, of: 'упражнений' } })
  const next = screen.getByRole('button', { name: 'Следующая страница упражнений' })
  const previous = screen.getByRole('button', { name: 'Предыдущая страница упражнений' })
  await expect.element(next).not.toBeInTheDocument()

  // With a single page there are no buttons at all; raising the total on the reactive object makes
  // them appear.
  list.totalPages = 2
  await expect.element(previous).toBeDisabled()
  await next.click()
  expect(list.page).toBe(2)
  await expect.element(next).toBeDisabled()
  // A disabled button can't be used from the keyboard, so the focus has to move to the other one.
  await expect.element(previous).toHaveFocus()
  await previous.click()
  await expect.element(next).toHaveFocus()
})
