/*
 * Checks the counter and the registered tests behind `hasUnsafeWork`. Both are shared by the whole
 * module, so each test must end what it began.
 */
import { expect, test } from 'vitest'

import { beginUnsafeWork, hasUnsafeWork, registerUnsafeWork, runAsUnsafeWork } from './unsafeWork'

test('overlapping work is unsafe until all of it has ended, however often one end is called', () => {
  const endFirst = beginUnsafeWork()
  const endSecond = beginUnsafeWork()
  endFirst()
  // The repeated call must not count: otherwise 2 would drop to 0 while the second work still
  // runs.
  endFirst()
  expect(hasUnsafeWork()).toBe(true)
  endSecond()
  expect(hasUnsafeWork()).toBe(false)
})

test('work that fails ends too', async () => {
  await expect(runAsUnsafeWork(() => Promise.reject(new Error('no')))).rejects.toThrow('no')
  expect(hasUnsafeWork()).toBe(false)
})

test('a test that throws counts as unsafe work', () => {
  const unregister = registerUnsafeWork(() => {
    throw new Error('broken')
  })
  expect(hasUnsafeWork()).toBe(true)
  unregister()
  expect(hasUnsafeWork()).toBe(false)
})
