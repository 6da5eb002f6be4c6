/*
 * Checks how results held on this device are merged into the service's summary of a day, and which
 * exercise is named as replaced. Each day is boiled down to a line of totals and a line per
 * exercise, so that order, names, volumes and queue marks are compared at once.
 */
import { expect, test } from 'vitest'

import type { WorkoutDaySummary } from '@/domain/workout'
import { benchPress, dumbbellPress } from '@/programs/entry.fixture'

import { toPerformedExercise } from '../card/effectiveEntry'
import type { ShownResult } from '../dayResults'
import { createSet } from '../sets.fixture'
import { createDay, createExercise } from './days.fixture'
import { completeDay, nameOf, replacedNameOf, volumeOf } from './recordedDay'

/**
 * The order matters, since merged exercises are sorted by it. The names differ from those in the
 * stored summary, which shows where a name was taken from.
 */
const PLANNED = [
  { ...benchPress, id: 'squat', exerciseName: 'Присед' },
  { ...benchPress, id: 'press', exerciseName: 'Жим' },
]
const queued = { opId: 'op', state: 'waiting', reason: null, videos: [] } as const

/** A result as stored on this device. */
const createResult = (exerciseEntryId: string, weight: number, changes: object = {}) => {
  // Always 10 repetitions, so the volume is ten times the weight.
  const sets = [createSet({ weight, reps: 10 })]
  const result = { id: 'result', exerciseEntryId, status: 'Completed', sets, attachments: [] }
  return { ...result, ...changes } as unknown as ShownResult
}

const pressed = createExercise({ load: [60, 10] })
/**
 * Its entry is not in the plan, so it sorts after the planned ones.
 */
const left = createExercise({ load: [20, 10], exerciseEntryId: 'left', exerciseName: 'Тяга' })
const stored = createDay(pressed, left) as WorkoutDaySummary

// In the first case the result for the press has no queue mark, so the stored 600 stays instead of
// 500. The queued squat adds 1000, which makes 1000 + 600 + 200 = 1800, and three exercises raise
// the stored total of 2 to 3. Without a summary, every result counts, queued or not.
test.each([
  [
    'what waits for a connection comes in the order of the day',
    stored,
    [createResult('press', 50), createResult('squat', 100, { queued })],
    ['3/3, 1800 кг', 'Присед 1000, в очереди', 'Жим лёжа 600', 'Тяга 200'],
  ],
  [
    'a correction keeps the name of an exercise that has left the program',
    stored,
    [createResult('left', 30, { queued })],
    ['2/2, 900 кг', 'Жим лёжа 600', 'Тяга 300, в очереди'],
  ],
  [
    'a skip takes back what was done',
    stored,
    [createResult('left', 30, { queued, status: 'Skipped' })],
    ['1/2, 600 кг', 'Жим лёжа 600', 'Тяга 0, в очереди'],
  ],
  [
    'without an answer of the service, all that is known',
    undefined,
    [createResult('press', 60)],
    ['1/2, 600 кг', 'Жим 600'],
  ],
  ['nothing at all', null, [], null],
])('a day on one date: %s', (_, summary, results, expected) => {
  const day = completeDay(summary, results, PLANNED)
  // A day of null passes through as null, as the last case expects.
  const lines = day && [
    `${day.completedExercises}/${day.totalExercises}, ${day.totalVolume} кг`,
    ...day.exercises.map(
      (exercise) =>
        `${nameOf(exercise)} ${volumeOf(exercise)}${exercise.queued ? ', в очереди' : ''}`,
    ),
  ]
  expect(lines).toEqual(expected)
})

// Both cases hold a performed exercise with another name, so only the status decides whether a
// replaced one is named.
test.each([
  ['Substituted', 'Жим лёжа'],
  ['Completed', null], // was the prescribed exercise at that time
] as const)(
  'another exercise than that of the program, %s, was done instead of %s',
  (status, name) => {
    const performedExercise = toPerformedExercise(dumbbellPress)
    expect(replacedNameOf(createExercise({ performedExercise, status }))).toBe(name)
  },
)
