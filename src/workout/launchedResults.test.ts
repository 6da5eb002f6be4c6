/*
 * Checks that a recorded exercise reaches the cached launch answer through a read of its one
 * training day. Each test mounts useLaunchedResults in a screen, fills the LAUNCH query by hand
 * and calls refreshWorkouts; the listener then fetches the day and patches the cached answer.
 * Nobody awaits that work, so the tests poll the cache until the result shows up.
 */
import { expect, test, vi } from 'vitest'

import { CacheRefresh } from '@/core/outbox/cacheRefresh'
import { queryKeys } from '@/core/queryKeys'
import { persistQueryByKey, setStorageScope } from '@/core/queryPersistence'
import type { WorkoutLaunch } from '@/domain/workoutLaunch'
import { changeLaunched } from '@/programs/launchedPlans'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useLaunchedResults } from './launchedResults'
import { refreshWorkouts } from './results/staleKeys'
import { trainerScope } from './scope'

const LAUNCH = queryKeys.workoutLaunch.data()
const toCard = (id: string) => ({
  clientId: id,
  program: { id, trainingDays: [{ id: 'upper', order: 1 }] },
  resultsByDay: [{ dayId: 'upper', results: [] }],
})

test('a recorded exercise costs one day’s results, not those of the whole practice', async () => {
  const result = { id: 'squat', recordedDate: '2026-04-06', createdOnUtc: '2026-04-06T10:00:00Z' }
  const requests = await startFakeService(() => [result])
  const { queryClient } = await openScreen(() => useLaunchedResults() ?? null)
  const refresh = new CacheRefresh(queryClient) // hears of writes in this tab and others
  // Both cards start without results, so the expected counts [0, 1] mean that ilya's day was
  // filled and anna's was left alone.
  queryClient.setQueryData(LAUNCH, { clients: [toCard('anna'), toCard('ilya')] })
  refreshWorkouts(queryClient, { scope: 'trainer', programId: 'ilya', trainingDayId: 'upper' })

  const readResults = () =>
    queryClient
      .getQueryData<WorkoutLaunch>(LAUNCH)
      ?.clients.map(({ resultsByDay }) => resultsByDay[0]?.results.length)
  await vi.waitFor(() => expect(readResults()).toEqual([0, 1]))
  expect(requests).toEqual(['GET programs/ilya/days/upper/results'])
  // When a read fails, renewDay invalidates the whole launch query instead, so this rules out that
  // the large answer is due to be read again.
  expect(queryClient.getQueryState(LAUNCH)?.isInvalidated).toBe(false)
  refresh.flush()
})

test('an answer that the device has kept from earlier doesn’t hide a recorded exercise', async () => {
  const result = { id: 'squat', recordedDate: '2026-04-06', createdOnUtc: '2026-04-06T10:00:00Z' }
  await startFakeService(() => [result])
  const { queryClient } = await openScreen(() => useLaunchedResults() ?? null)
  const refresh = new CacheRefresh(queryClient)
  setStorageScope(() => 'scope')
  queryClient.setQueryData(LAUNCH, { clients: [toCard('ilya')] })
  const queryKey = trainerScope.keys.dayResults('ilya', 'upper')
  // The empty answer is stored on the device and then dropped from memory. With no dataUpdatedAt
  // left, renewDay has to go by readForPress; a plain fetchQuery would first take the stored empty
  // list, and the new result would be missing.
  queryClient.setQueryData(queryKey, [])
  await persistQueryByKey(queryKey, queryClient)
  queryClient.removeQueries({ queryKey })

  refreshWorkouts(queryClient, { scope: 'trainer', programId: 'ilya', trainingDayId: 'upper' })
  await vi.waitFor(() =>
    expect(queryClient.getQueryData<WorkoutLaunch>(LAUNCH)?.clients[0]?.resultsByDay[0]).toEqual({
      dayId: 'upper',
      results: [result],
      readAt: expect.any(Number),
    }),
  )
  refresh.flush()
})

test('the first workout of a day that the trainer has just added is put there, too', async () => {
  const result = { id: 'squat', recordedDate: '2026-04-06', createdOnUtc: '2026-04-06T10:00:00Z' }
  await startFakeService(() => [result])
  const { queryClient } = await openScreen(() => useLaunchedResults() ?? null)
  const refresh = new CacheRefresh(queryClient)
  queryClient.setQueryData(LAUNCH, { clients: [toCard('ilya')] })
  // The listener finds days through resultsByDay, so 'lower' can be renewed only if changeLaunched
  // gives it an entry there as well as in the program.
  changeLaunched(queryClient, 'ilya', ({ trainingDays: [upper], ...program }) => ({
    ...program,
    trainingDays: upper ? [upper, { ...upper, id: 'lower', order: 2 }] : [],
  }))
  refreshWorkouts(queryClient, { scope: 'trainer', programId: 'ilya', trainingDayId: 'lower' })
  // 'lower' now has the latest result, so the turn goes back round to 'upper'.
  await vi.waitFor(() =>
    expect(queryClient.getQueryData(LAUNCH)).toMatchObject({
      clients: [
        {
          resultsByDay: [
            { dayId: 'upper', results: [] },
            { dayId: 'lower', results: [result] },
          ],
          nextDayId: 'upper',
        },
      ],
    }),
  )
  refresh.flush()
})
