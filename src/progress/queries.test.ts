import { expect, test, vi } from 'vitest'

import { useSubmitCheckin } from '@/checkins/queries'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useMeasurements, useRecordWeight, useWeightTrend } from './queries'

test('a client without enough weighings has no trend, which is no error', async () => {
  await startFakeService(() => new Response(null, { status: 404 }))
  const { result: trend } = await openScreen(() => useWeightTrend('anna'))
  await vi.waitFor(() => expect(trend.isSuccess.value).toBe(true))
  expect(trend.data.value).toBeNull()
})

test('a new weight is read again on screens of any day, for that client alone', async () => {
  const requests = await startFakeService()
  const { result: weight } = await openScreen(() => {
    useWeightTrend('anna', 'Europe/Moscow:2027-01-01')
    useWeightTrend('ilya')
    return useRecordWeight()
  })
  await vi.waitFor(() => expect(requests).toHaveLength(2))
  requests.length = 0
  await weight.mutateAsync({ clientId: 'anna', weight: 61.2, recordedDate: '2027-01-01' })
  await vi.waitFor(() => expect(requests).toContain('GET body-weights/trend?clientId=anna'))
  expect(requests).toHaveLength(2)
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
