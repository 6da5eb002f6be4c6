/*
 * Checks that pages stay within the list and that a new page size leads back to page 1.
 */
import { expect, test } from 'vitest'

import { usePagination } from './usePagination'

test('the last page ends with the list', () => {
  const { page, totalPages, paginationInfo, setPage, setTotalCount, setPageSize } =
    usePagination(20)
  setPage(5)
  expect([page.value, totalPages.value, paginationInfo.value]).toEqual([1, 1, 'Нет записей'])

  // 41 items at 20 per page make 3 pages, so page 4 becomes 3, which holds only item 41.
  setTotalCount(41)
  setPage(4)
  expect([page.value, paginationInfo.value]).toEqual([3, 'Показано 41–41 из 41'])

  setPageSize(50)
  expect([page.value, paginationInfo.value]).toEqual([1, 'Показано 1–41 из 41'])
})
