/*
 * Checks how a client's card is brought up to date on the device: `recount` renews a day's
 * progress and last date, and `proposeDay` picks the day to start with. Both get a fixed today, so
 * the results don't depend on the clock.
 */
import { expect, test } from 'vitest'

import type { WorkoutResult } from '@/domain/workout'
import type { WorkoutLaunch } from '@/domain/workoutLaunch'

import { withQueued } from '../results/withQueued'
import { proposeDay, recount } from './launchedDays'

const YESTERDAY = '2030-04-30'
const TODAY = '2030-05-01'

const result = (exerciseEntryId: string, recordedDate: string, status = 'Completed') => ({
  id: exerciseEntryId + recordedDate,
  exerciseEntryId,
  recordedDate,
  status,
  sets: [],
})
/**
 * The count of 2 is yesterday's and out of date today, so a test passes only if `recount` replaces
 * it.
 */
const day = (id: string, ...entries: string[]) => ({
  id,
  exercises: entries.map((id) => ({ id })),
  completedExerciseCount: 2,
  lastRecordedDate: YESTERDAY,
})

/** The list as loaded yesterday, when the upper body was trained. */
const createLaunch = (nextDayId: string | null, ...recorded: object[]) =>
  ({
    clients: [
      {
        nextDayId,
        program: {
          id: 'spring',
          trainingDays: [day('upper', 'press', 'row'), day('lower', 'squat')],
        },
        resultsByDay: [
          { dayId: 'upper', results: recorded },
          { dayId: 'lower', results: [] },
        ],
      },
    ],
  }) as unknown as WorkoutLaunch

/**
 * The upper body recorded in full, but yesterday: it counts for the last date and not for today's
 * progress.
 */
const before = [result('press', YESTERDAY), result('row', YESTERDAY)] as unknown as WorkoutResult[]
const skip = {
  opId: 'skip',
  method: 'POST',
  path: 'workout-results/skip',
  body: {
    programId: 'spring',
    trainingDayId: 'upper',
    exerciseEntryId: 'press',
    recordedDate: TODAY,
  },
  capturedAt: `${TODAY}T10:00:00Z`,
  status: 'pending',
  lastError: null,
} as const
/**
 * Unlike the skip, this write stands for a finished exercise, so it raises the count and moves the
 * last date.
 */
const complete = {
  ...skip,
  path: 'workout-results/complete-from-prescription',
  body: { ...skip.body, exerciseEntryId: 'row' },
}

test.each([
  ['nothing is done on a new day, whatever was told the day before', [], 0, YESTERDAY],
  ['what was skipped was not trained', [skip], 0, YESTERDAY],
  ['what waits on the device counts', [skip, complete], 1, TODAY],
])('%s', (_, writes, completedExerciseCount, lastRecordedDate) => {
  // Queued writes are merged into the results first, as `recount` itself knows nothing of a queue.
  const [card] = createLaunch('lower', ...withQueued(before, writes)).clients
  expect(card && recount(card, () => TODAY).program.trainingDays[0]).toMatchObject({
    completedExerciseCount,
    lastRecordedDate,
  })
})

// Columns: the day the service names as next, the results of "upper", the day expected. In the
// last row a skipped exercise counts as recorded, so "upper" is complete and "lower" follows.
test.each([
  ['the next day is proposed', 'lower', before, 'lower'],
  ['one that has left the program gives way to the first', 'gone', before, 'upper'],
  ['a workout that has begun is gone on with', 'lower', [result('press', TODAY)], 'upper'],
  [
    'one that is recorded whole is over',
    'lower',
    [result('press', TODAY), result('row', TODAY, 'Skipped')],
    'lower',
  ],
])('%s', (_, nextDayId, recorded, proposed) => {
  // No day has input on the device here, so only results and the program's order decide.
  const [card] = createLaunch(nextDayId, ...recorded).clients
  expect(
    card &&
      proposeDay(
        card,
        () => TODAY,
        () => false,
      ),
  ).toBe(proposed)
})
