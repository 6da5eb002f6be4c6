import { expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'

import { useCreation } from './useCreation'

test('after a lost answer nobody creates a second one until the list has told of the first', async () => {
  const list = { data: ref([{ id: 'old' }]), dataUpdatedAt: ref(1), isFetching: ref(false) }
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
