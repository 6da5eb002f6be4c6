/*
 * Checks which earlier result usePreviousResults offers for an exercise, given the day's results
 * on the device and a service that is asked for the last one before the session. The first table
 * weighs the two sources against each other. The last one gives no local results and counts
 * requests, because the search steps back from deload to deload until a regular workout turns up.
 */
import { expect, test } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { usePreviousResults } from './previousResults'
import type { ShownResult } from './results/shownResult'
import { trainerScope } from './scope'

const toResult = (id: string, recordedDate: string, changes: object = {}) =>
  ({
    id,
    exerciseEntryId: 'squat',
    recordedDate,
    createdOnUtc: `${recordedDate}T10:00:00Z`,
    sets: [{ setNumber: 1, reps: 8 }],
    performedExercise: null,
    ...changes,
  }) as ShownResult

const goblet = { performedExercise: { exerciseId: 'goblet' } }
const squat = { exerciseEntryId: 'squat', originalExerciseId: 'back-squat' }
/**
 * For 'back-squat' the answer here is 'evening': 'today' is the session's own date, 'skipped' has
 * no sets, 'replaced' was another exercise, and 'morning' has the same date but was created
 * earlier.
 */
const dayResults = [
  toResult('today', '2030-05-08'),
  toResult('skipped', '2030-05-07', { sets: [] }),
  toResult('morning', '2030-05-05', { createdOnUtc: '2030-05-05T06:00:00Z' }),
  toResult('evening', '2030-05-05', { createdOnUtc: '2030-05-05T18:00:00Z' }),
  toResult('replaced', '2030-05-06', goblet),
]

const session = { programId: 'p', date: '2030-05-08', isDeload: false }

// The later date wins between device and service, unless the service's result belongs to another
// entry: 'light' of 05-06 loses to 'evening' of 05-05, and is taken only when the device has
// nothing for that exercise.
test.each([
  ['the service is out of reach', 'back-squat', null, 'evening'],
  ['a replacement has a last time of its own', 'goblet', null, 'replaced'],
  ['another device has a later workout', 'back-squat', toResult('other', '2030-05-06'), 'other'],
  [
    'the service only knows of a light day, where the exercise has another entry',
    'back-squat',
    toResult('light', '2030-05-06', { exerciseEntryId: 'light-squat' }),
    'evening',
  ],
  [
    'never in this entry, but on a light day',
    'front-squat',
    toResult('light', '2030-05-06', { exerciseEntryId: 'light-squat' }),
    'light',
  ],
  ['this device has a later workout', 'back-squat', toResult('old', '2030-05-01'), 'evening'],
  ['never before', 'front-squat', null, undefined],
])('%s', async (_, effectiveExerciseId, answer, expected) => {
  const requests = await startFakeService(
    () => answer ?? new Response(null, { status: expected ? 500 : 204 }),
  )
  const workout = { ...session, dayResults, exercises: [{ ...squat, effectiveExerciseId }] }
  const { result } = await openScreen(() => usePreviousResults(trainerScope, workout))
  await expect.poll(() => result.value.get('squat')?.id).toBe(expected)
  expect(requests).toEqual([
    `GET workout-results/previous?programId=p&exerciseEntryId=squat&effectiveExerciseId=${effectiveExerciseId}&beforeDate=2030-05-08`,
  ])
})

test('"never before" is said only once the service has answered', async () => {
  await startFakeService(() => new Response(null, { status: 204 }))
  const exercises = [{ ...squat, effectiveExerciseId: 'front-squat' }]
  const workout = { ...session, dayResults, exercises }
  const { result } = await openScreen(() => usePreviousResults(trainerScope, workout))
  // Undefined means not known yet, null means that there is no earlier result.
  expect(result.value.get('squat')).toBeUndefined()
  await expect.poll(() => result.value.get('squat')).toBeNull()
})

const deload = { isDeload: true }
const film = { sets: [] }
/**
 * Builds days backwards from 05-07, so a count of 5 ends at 05-03. The fake service takes the
 * first match, which needs the newest day first.
 */
const afterDeloads = (count: number) =>
  Object.fromEntries(Array.from({ length: count }, (_, index) => [`05-0${7 - index}`, deload]))

// The number is how many requests the search takes. In the third row two deloads and an empty
// answer make 3, and the newest deload is used. With six deloads the search stops at 6 requests,
// so the workout of 05-01 is never reached.
test.each([
  ['the last workout before deloads', { '05-07': deload, '05-03': film, '05-01': {} }, '05-01', 3],
  ['the last one in a deload', { '05-07': deload, '05-01': {} }, '05-07', 1, true],
  ['a deload if there is nothing else', { '05-07': deload, '05-03': deload }, '05-07', 3],
  ['the sixth result at most', { ...afterDeloads(5), '05-02': {} }, '05-02', 6],
  ['no result before that', { ...afterDeloads(6), '05-01': {} }, '05-07', 6],
])('sets begin with those of %s', async (_, stored, expected, questions, isDeload = false) => {
  const requests = await startFakeService(({ url }) => {
    const before = new URL(url).searchParams.get('beforeDate') ?? ''
    // Dates in this form sort as text, and the strict comparison keeps the service from returning
    // the same day twice.
    const found = Object.entries(stored).find(([day]) => `2030-${day}` < before)
    return found
      ? toResult(found[0], `2030-${found[0]}`, found[1])
      : new Response(null, { status: 204 })
  })
  const exercises = [{ ...squat, effectiveExerciseId: 'back-squat' }]
  const workout = { ...session, isDeload, dayResults: [], exercises }
  const { result } = await openScreen(() => usePreviousResults(trainerScope, workout))
  await expect.poll(() => requests).toHaveLength(questions)
  await expect.poll(() => result.value.get('squat')?.id).toBe(expected)
})
