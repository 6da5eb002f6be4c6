/*
 * Checks paging and searching together: the search state feeds a paged query, and a fake service
 * answers and records the requests. `openLibrary` joins them as a screen would and returns once
 * the first page is there. The tests then change the page, the search, the total or the connection
 * and watch what the list shows.
 */
import { onlineManager } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { watch } from 'vue'

import { usePagedQuery } from '@/core/usePagedQuery'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { squat } from '../exercise.fixture'
import { useExercises } from '../queries'
import { useExerciseSearch } from '../useExerciseSearch'

/**
 * Read at each request, so a test can let the list shrink between two answers.
 */
let totalCount = 0
const onBlank = vi.fn<() => void>()

async function openLibrary(count: number) {
  totalCount = count
  const requests = await startFakeService(({ url }) => {
    const page = Number(new URL(url).searchParams.get('page'))
    // The one item carries its page number as id, which shows whose answer is on screen. With 25
    // exercises page 3 has an item, as 24 < 25; with 24 it is empty.
    const items = (page - 1) * 12 < totalCount ? [{ ...squat, id: String(page) }] : []
    return { items, totalCount, pageSize: 12 }
  })
  const { result } = await openScreen(() => {
    const search = useExerciseSearch()
    const list = usePagedQuery(useExercises, search.search, 12)
    const isBlank = () => list.data?.items.length === 0
    // Runs after rendering, so it reports an empty list only if one would have been seen. A
    // missing answer is not an empty one.
    watch(isBlank, (isBlank) => isBlank && onBlank(), { flush: 'post' })
    return { ...search, list }
  })
  await vi.waitFor(() => expect(result.list.items).toHaveLength(1))
  return { ...result, requests }
}

test('a word is searched once it is typed, a filter at once, both from the first page', async () => {
  const { list, text, region, requests } = await openLibrary(30)
  list.setPage(3)
  await vi.waitFor(() => expect(list.items[0]?.id).toBe('3'))
  // Emptied in place, because the service goes on recording in this same array.
  requests.length = 0

  // Three quick changes must lead to a single request, for the last text.
  for (const typed of ['п', 'пр', 'при']) text.value = typed
  await vi.waitFor(() => expect(requests).toHaveLength(1))
  expect(list.page).toBe(1)
  list.setPage(2)
  await vi.waitFor(() => expect(requests).toHaveLength(2))
  region.value = 'shoulders'
  // The short limit proves that a filter doesn't wait for a pause as typing does.
  await vi.waitFor(() => expect(requests).toHaveLength(3), { timeout: 200 })
  const word = `searchTerm=${encodeURIComponent('при')}`
  const shoulders = 'muscleGroupIds=5&muscleGroupIds=6&muscleGroupIds=7'
  expect(requests).toEqual([
    `GET exercises?page=1&pageSize=12&${word}`,
    `GET exercises?page=2&pageSize=12&${word}`,
    `GET exercises?page=1&pageSize=12&${word}&${shoulders}`,
  ])
})

test('a page that has gone gives way to the last one, and never says that there is nothing', async () => {
  const { list } = await openLibrary(25)
  list.setPage(3)
  await vi.waitFor(() => expect(list.items[0]?.id).toBe('3'))
  // 24 exercises fill exactly two pages of 12, so the page on screen no longer exists.
  totalCount = 24
  void list.refetch()
  // Page and item are compared together, so that the number can't run ahead of its content.
  await vi.waitFor(() => expect([list.page, list.items[0]?.id]).toEqual([2, '2']))
  expect(onBlank).not.toHaveBeenCalled()
})

test('without a connection, other exercises do not pass for what was looked for', async () => {
  const { list, region } = await openLibrary(1)
  onlineManager.setOnline(false)
  region.value = 'legs'
  // The request for the new filter is on hold, and the earlier answer must not be shown in its
  // place.
  await vi.waitFor(() => expect([list.isPaused, list.data]).toEqual([true, undefined]))
  onlineManager.setOnline(true)
  await vi.waitFor(() => expect(list.data?.items).toHaveLength(1))
})
