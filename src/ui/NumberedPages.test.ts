/*
 * Checks the pager in two steps: first the plain calculation of which pages are offered, then the
 * focus in the rendered component.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { reactive } from 'vue'

import NumberedPages from './NumberedPages.vue'
import { listPageSlots } from './pageSlots'

// Seven pages are listed in full, eight already get a gap. Page 4 of 10 keeps the ends and its
// neighbours: 1 … 3 4 5 … 10.
test.each([
  [1, 1, '1'],
  [4, 7, '1 2 3 4 5 6 7'],
  [1, 8, '1 2 … 8'],
  [1, 10, '1 2 … 10'],
  [3, 10, '1 2 3 4 … 10'],
  [4, 10, '1 … 3 4 5 … 10'],
  [8, 10, '1 … 7 8 9 10'],
  [10, 10, '1 … 9 10'],
])('on page %i of %i the pager offers %s', (page, totalPages, offered) => {
  const slots = listPageSlots(page, totalPages)
  // An empty slot stands for a gap.
  expect(slots.map((slot) => slot ?? '…').join(' ')).toBe(offered)
})

test('at the end of the list the keyboard stays with the pages', async () => {
  const list = reactive({
    page: 1,
    pageSize: 25,
    totalPages: 2,
    paginationInfo: '',
    // Writes to the reactive list, so the pager renders again with the new page.
    setPage: (page: number) => void (list.page = page),
    setPageSize: () => undefined,
  })
  const screen = await render(NumberedPages, { props: { list } })
  const previous = screen.getByRole('button', { name: 'Предыдущая страница' })
  await expect.element(previous).toBeDisabled()
  await screen.getByRole('button', { name: 'Следующая страница' }).click()
  // No next page is left, so focus goes to the current page's button.
  await expect.element(screen.getByRole('button', { name: 'Страница 2' })).toHaveFocus()
  expect(list.page).toBe(2)
})
