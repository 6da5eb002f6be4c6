import { expect, onTestFinished, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'

import { useCreation } from './useCreation'

const createList = () => ({
  data: ref([{ id: 'old' }]),
  dataUpdatedAt: ref(1),
  isFetching: ref(false),
  refetch: vi.fn<() => Promise<unknown>>(),
})

test('after a lost answer nobody creates a second one until the list has told of the first', async () => {
  const list = createList()
  const onFound = vi.fn<(id: string) => void>()
  const { create, isInDoubt } = useCreation(list, onFound)
  await expect(create(() => Promise.reject(new TypeError('Failed to fetch')))).rejects.toThrow()
  expect(isInDoubt.value).toBe(true)

  list.dataUpdatedAt.value = 2
  expect(isInDoubt.value).toBe(false)
  expect(onFound).not.toHaveBeenCalled()
  list.data.value = [{ id: 'old' }, { id: 'new' }]
  await nextTick()
  expect(onFound).toHaveBeenCalledExactlyOnceWith('new')
})

test('a list that fails after a lost answer is asked until it tells what became of it', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const list = createList()
  const { create, isInDoubt } = useCreation(list, () => undefined)
  await create(() => Promise.reject(new TypeError('Failed to fetch'))).catch(() => undefined)
  for (const isFetching of [true, false, true, false]) {
    list.isFetching.value = isFetching
    await nextTick()
    vi.advanceTimersByTime(10_000)
  }
  expect(list.refetch).toHaveBeenCalledTimes(2)

  list.dataUpdatedAt.value = 2
  await nextTick()
  vi.advanceTimersByTime(10_000)
  expect(isInDoubt.value).toBe(false)
  expect(list.refetch).toHaveBeenCalledTimes(2)
})
