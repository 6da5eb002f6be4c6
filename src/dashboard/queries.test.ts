import { afterEach, expect, test, vi } from 'vitest'

import { useGiveCheckinFeedback, useSubmitCheckin } from '@/checkins/queries'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useTrainerDashboard } from './queries'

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
