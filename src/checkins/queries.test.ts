import { afterEach, expect, test, vi } from 'vitest'

import { useTrainerDashboard } from '@/dashboard/queries'
import { useMeasurements } from '@/progress/queries'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useGiveCheckinFeedback, useSubmitCheckin } from './queries'

afterEach(() => void vi.unstubAllGlobals())

test('an answered or filled-in check-in changes what waits on the dashboard', async () => {
  const requests = await startFakeService()
  const { result } = await openScreen(() => ({
    dashboard: useTrainerDashboard(),
    answer: useGiveCheckinFeedback(),
    fillIn: useSubmitCheckin(),
  }))
  const countReadings = () => requests.filter((request) => request === 'GET dashboard').length
  await vi.waitFor(() => expect(result.dashboard.isSuccess.value).toBe(true))
  await result.answer.mutateAsync({ id: 'weekly', data: { text: 'Супер' } })
  await vi.waitFor(() => expect(countReadings()).toBe(2))
  await result.fillIn.mutateAsync({ id: 'weekly', data: { weight: 70 } })
  await vi.waitFor(() => expect(countReadings()).toBe(3))
})

test('progress is read again when the service has taken a check-in over', async () => {
  const requests = await startFakeService()
  const { result: checkin, queryClient } = await openScreen(() => {
    useMeasurements('anna')
    return useSubmitCheckin()
  })
  const countReads = () => requests.filter((request) => request.startsWith('GET')).length
  await vi.waitFor(() => expect(countReads()).toBe(1))
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await checkin.mutateAsync({ id: 'weekly', data: { weight: 61.2 } })
  // Until it is answered, the clock would also run for the request's own time limit.
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  await vi.advanceTimersByTimeAsync(11_000)
  expect(countReads()).toBe(2)
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  await vi.waitFor(() => expect(countReads()).toBe(3))
})
