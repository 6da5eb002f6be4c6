import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'

import { resetIdentityBoundStores } from '@/core/identityChange'

import { useDemoSeedStore } from './demoSeed'

const get = vi.fn<() => Promise<Response>>()

vi.mock(import('@/core/http'), async (original) => ({
  ...(await original()),
  apiClient: { get: () => get() } as never,
}))

const answer = (status: string) => Promise.resolve(Response.json({ status, clientId: 'demo' }))

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  get.mockReset()
  return () => void vi.useRealTimers()
})

test('a seeding is followed until it is ready', async () => {
  get.mockImplementation(() => answer('Seeding'))
  const store = useDemoSeedStore()
  await store.start()
  get.mockImplementation(() => answer('Ready'))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(store).toMatchObject({ status: 'Ready', clientId: 'demo', isPolling: false })
})

test('a seeding that never ends is asked about thirty times', async () => {
  get.mockImplementation(() => answer('Seeding'))
  const store = useDemoSeedStore()
  await store.startPolling()
  await vi.advanceTimersByTimeAsync(120_000)
  expect(store).toMatchObject({ status: 'Seeding', isPolling: false })
  expect(get).toHaveBeenCalledTimes(31)
})

test('nothing of it outlives a sign-out', async () => {
  get.mockImplementation(() => answer('Seeding'))
  const store = useDemoSeedStore()
  await store.startPolling()
  let arrive: (response: Response) => void = () => undefined
  get.mockReturnValue(new Promise((resolve) => (arrive = resolve)))
  await vi.advanceTimersByTimeAsync(2000)
  resetIdentityBoundStores()
  arrive(await answer('Ready'))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(store).toMatchObject({
    status: 'Absent',
    clientId: null,
    isPolling: false,
    hasInitialized: false,
  })
  expect(get).toHaveBeenCalledTimes(2)
})
