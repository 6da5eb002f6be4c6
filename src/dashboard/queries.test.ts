/*
 * Checks the dashboard's queries without a page: that writes elsewhere make the summary load
 * again, and that a write whose answer got lost is judged by what the service has stored.
 */
import { afterEach, expect, test, vi } from 'vitest'

import { useGiveCheckinFeedback, useSubmitCheckin } from '@/checkins/queries'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { quietMorning } from './dashboard.fixture'
import { useTrainerDashboard, useUpdateRedFlagEpisode } from './queries'

afterEach(() => void vi.unstubAllGlobals())

test('an answered or filled-in check-in changes what waits on the dashboard', async () => {
  const requests = await startFakeService(() => quietMorning)
  const { result } = await openScreen(() => ({
    dashboard: useTrainerDashboard(),
    answer: useGiveCheckinFeedback(),
    fillIn: useSubmitCheckin(),
  }))
  const countReadings = () => requests.filter((request) => request === 'GET dashboard').length
  await vi.waitFor(() => expect(result.dashboard.isSuccess.value).toBe(true))
  // The summary was read once by now; a successful write has to cause one more reading, hence 2
  // here and 3 after the next.
  await result.answer.mutateAsync({ id: 'weekly', data: { text: 'Супер' } })
  await vi.waitFor(() => expect(countReadings()).toBe(2))
  await result.fillIn.mutateAsync({ id: 'weekly', data: { weight: 70 } })
  await vi.waitFor(() => expect(countReadings()).toBe(3))
})

test.each([
  ['snoozed', true],
  ['new', false],
])(
  'a decision whose answer was lost holds when the signal is "%s"',
  async (triageStatus, holds) => {
    // `holds` compares this with the payload: the missing note counts as null and the dates agree,
    // so the status decides. With "snoozed" the write counts as done, with "new" it fails.
    const stored = { episodeId: 'a', triageStatus, snoozedUntilDate: '2030-05-02' }
    await startFakeService(({ method }) => {
      if (method === 'PATCH') throw new TypeError('Failed to fetch')
      return [stored]
    })
    const { result } = await openScreen(useUpdateRedFlagEpisode)
    const payload = { status: 'snoozed', snoozedUntilDate: '2030-05-02', note: null } as const
    const sending = result.mutateAsync({ episodeId: 'a', payload })
    expect(
      await sending.then(
        () => true,
        () => false,
      ),
    ).toBe(holds)
  },
)
