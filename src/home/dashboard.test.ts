/*
 * Checks that a weight sent with a check-in outlasts a dashboard answer that still has the old
 * one. The fake service goes on answering 63 after 61.7 was sent; once it answers 61.5, that
 * figure must appear.
 */
import { expect, test, vi } from 'vitest'

import { useSubmitMyCheckin } from '@/checkins/queries'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useMyDashboard } from './dashboard'

test("a check-in's weight stays on the home page until the service has it there, too", async () => {
  let currentWeight = { currentWeight: 63, trend: 'down', weeklyChange: -0.4 }
  const requests = await startFakeService(() => ({ currentWeight }))
  const { result, queryClient } = await openScreen(() => ({
    home: useMyDashboard(),
    checkin: useSubmitMyCheckin(),
  }))
  const weight = () => result.home.data.value?.currentWeight?.currentWeight
  await vi.waitFor(() => expect(weight()).toBe(63))

  // Faked only after the first load, so that the 12 seconds below pass at once.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const nothing = { measurements: null, photos: null, answers: null, videos: null }
  await result.checkin.mutateAsync({ id: 'weekly', data: { ...nothing, weight: 61.7 } })
  expect(weight()).toBe(61.7)
  const countReads = () => requests.filter((request) => request === 'GET my/dashboard').length
  // The second read brings 63 again, so the expectation after it proves that the old figure did
  // not win.
  await vi.waitFor(() => expect(countReads()).toBe(2))
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  expect(weight()).toBe(61.7)

  currentWeight = { ...currentWeight, currentWeight: 61.5 }
  await vi.advanceTimersByTimeAsync(12_000)
  vi.useRealTimers()
  await vi.waitFor(() => expect(weight()).toBe(61.5))
})
