/*
 * Checks that a failing address doesn't cause repeated requests to a working one: `clients`
 * answers 503, `programs` succeeds, and one screen queries both.
 */
import { useQuery } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { apiClient, readJson } from './http'

test('when one address fails, the others are not asked again', async () => {
  vi.useFakeTimers()
  const requests = await startFakeService(({ url }) =>
    url.endsWith('/clients') ? new Response(null, { status: 503 }) : {},
  )
  await openScreen(() => {
    for (const path of ['clients', 'programs'] as const) {
      // Answers are stale at once, so freshness can't be what keeps `programs` from being fetched
      // again.
      useQuery({ queryKey: [path], queryFn: () => readJson(apiClient.get(path)), staleTime: 0 })
    }
    return true
  })
  await vi.advanceTimersByTimeAsync(20_000)
  const count = (path: string) => requests.filter((request) => request === `GET ${path}`).length
  expect(count('programs')).toBe(1)
  expect(count('clients')).toBeLessThanOrEqual(8) // each try includes one retry
  vi.useRealTimers()
})
