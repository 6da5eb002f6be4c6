/*
 * Checks the demo client's hooks with fake timers and a fake service that answers from `seed`. A
 * test changes `seed` to move the service to its next state, then advances the clock or runs a
 * write, and reads the shared query's data. `requests` shows how often the state was asked for.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { markServerHealthy } from '@/core/connectivity'
import type { DemoSeed } from '@/domain/demo'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useDeleteDemoClient, useDemoSeed, useRecreateDemoClient } from './demoSeed'

/** The service's answer; null: it can't be reached. */
let seed: DemoSeed | null
let requests: string[]

const readings = () => requests.filter((request) => request === 'GET trainers/me/demo').length

beforeEach(async () => {
  // Only timers are faked, so promises still settle by themselves.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout'] })
  markServerHealthy()
  requests = await startFakeService(({ method }) => {
    // Only reading fails while `seed` is null. A deletion still gets an answer.
    if (method === 'GET' && !seed) throw new TypeError('Failed to fetch')
    return seed ?? {}
  })
  return () => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

const openPanel = () =>
  openScreen(() => ({
    panel: useDemoSeed(),
    recreate: useRecreateDemoClient(),
    remove: useDeleteDemoClient(),
  }))

test('a history is followed until it is written, however long that takes, also a renewed one', async () => {
  seed = { status: 'Ready', clientId: 'first' }
  const { result } = await openPanel()
  await vi.waitFor(() => expect(result.panel.data.value?.clientId).toBe('first'))
  await vi.advanceTimersByTimeAsync(60_000)
  // A minute passes without another request, since a finished client isn't polled.
  expect(readings()).toBe(1)

  seed = { status: 'Seeding', clientId: null }
  await result.recreate.mutateAsync()
  // Checked without waiting: the write must resolve after the new state was loaded.
  expect(result.panel.data.value?.status).toBe('Seeding')
  // Forty readings go beyond the 30 quick ones, so the slower polling is covered too. Steps of ten
  // seconds are long enough for either pace.
  for (let asked = readings(); asked < 40; asked++) {
    await vi.advanceTimersByTimeAsync(10_000)
    await vi.waitFor(() => expect(readings()).toBeGreaterThan(asked))
  }

  seed = { status: 'Ready', clientId: 'second' }
  await vi.advanceTimersByTimeAsync(10_000)
  await vi.waitFor(() => expect(result.panel.data.value?.clientId).toBe('second'))
})

test('a deleted demo client is offered nowhere, even while the service can not be asked', async () => {
  seed = { status: 'Ready', clientId: 'demo' }
  const { result } = await openPanel()
  await vi.waitFor(() => expect(result.panel.data.value?.clientId).toBe('demo'))
  seed = null
  await result.remove.mutateAsync('demo')
  expect(requests).toContain('DELETE clients/demo')
  // The state can't be read again here, so this value must come from the deletion itself.
  expect(result.panel.data.value).toEqual({ status: 'Absent', clientId: null })
})
