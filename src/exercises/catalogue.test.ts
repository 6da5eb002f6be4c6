/*
 * Checks how a list is read page by page: which requests go out, how the answers are joined and
 * when reading stops. A fake reader works out the items of each page, and its recorded calls show
 * the page numbers and sizes asked for.
 */
import { expect, test, vi } from 'vitest'

import { fetchAllCatalogPages } from './catalogue'
import type { ExerciseSearchParams } from './search'

/** A fake list of `totalCount` exercises; `appliedSize` is the page size that the service really uses. */
function listOf(totalCount: number, appliedSize?: number) {
  return vi.fn(({ page = 1, pageSize = 0 }: ExerciseSearchParams) => {
    const size = appliedSize ?? pageSize
    // The last page gets the rest and a page past the end gets nothing: of 120 items in pages of
    // 50, page 3 holds min(50, 120 - 100) = 20.
    const count = Math.max(0, Math.min(size, totalCount - (page - 1) * size))
    const items = Array.from({ length: count }, (_, index) => ({
      id: String((page - 1) * size + index),
    }))
    return Promise.resolve({ items, totalCount, pageSize: size })
  })
}

// The last two columns are the expected number of requests and the page size asked for. With 45
// items and an applied size of 20, ceil(45 / 20) = 3 requests are needed, though each still asks
// for 50.
test.each([
  ['an empty list', {}, 0, undefined, 1, 50],
  ['a last page that is not full', {}, 120, undefined, 3, 50],
  ['smaller pages than asked for', {}, 45, 20, 3, 50],
  ['more than a page may hold', { pageSize: 200 }, 60, undefined, 2, 50],
  ['less than a page must hold', { pageSize: 0 }, 2, undefined, 2, 1],
])('%s', async (_, search, totalCount, appliedSize, requests, pageSize) => {
  const readPage = listOf(totalCount, appliedSize)
  // Reading must start at page 1 whatever page the search names.
  const found = await fetchAllCatalogPages({ ...search, page: 7 }, readPage)
  expect(found).toHaveLength(totalCount)
  expect(readPage.mock.calls.map(([asked]) => asked)).toEqual(
    Array.from({ length: requests }, (_, index) => ({ page: index + 1, pageSize })),
  )
})

test('an exercise that moves to the next page meanwhile stays once, and an empty page is the end', async () => {
  // A total of 8 in pages of 2 promises four pages, but the empty third one ends the loop, so `d`
  // is not reached.
  const pages = [[{ id: 'a' }, { id: 'b' }], [{ id: 'b' }, { id: 'c' }], [], [{ id: 'd' }]]
  const readPage = vi.fn(({ page = 1 }: ExerciseSearchParams) =>
    Promise.resolve({ items: pages[page - 1] ?? [], totalCount: 8, pageSize: 2 }),
  )
  expect(await fetchAllCatalogPages({}, readPage)).toEqual([{ id: 'a' }, { id: 'b' }, { id: 'c' }])
  expect(readPage).toHaveBeenCalledTimes(3)
})

test('a list without an end is given up', async () => {
  // 2001 items make 41 pages of 50. The limit is checked before the request, so the 41st is not
  // sent.
  const readPage = listOf(2001)
  await expect(fetchAllCatalogPages({}, readPage)).rejects.toThrow('безопасный лимит')
  expect(readPage).toHaveBeenCalledTimes(40)
})
