/*
 * Checks how the sets of a workout become the ones to record. Four tables of cases cover keeping a
 * single rating scale, building sets from a prescription, picking the done sets of a card and
 * picking the sets of a correction. The two in the middle spread each row's changes over
 * benchPress, so a row without changes runs as a strength exercise.
 */
import { expect, test } from 'vitest'

import { ExerciseType } from '@/domain/exercise'
import { emptyPrescription } from '@/domain/prescription'
import { ClientFeedbackMode } from '@/domain/program'
import { benchPress, ownSet } from '@/programs/entry.fixture'

import { normalizeSetsForFeedbackMode } from '../feedbackMode'
import { createSet } from '../sets.fixture'
import { listCorrectedSets } from './correctedSets'
import { buildSetsFromPrescription, listDoneSets } from './plannedSets'

const { Strength, Cardio, Mobility } = ExerciseType

// Every row starts from a set rated on both scales. Without a mode the difficulty is kept, as in
// the simple one; in the advanced mode mobility loses all its ratings.
test.each([
  [ClientFeedbackMode.Simple, Strength, { rpe: null, rir: null, difficulty: 4, feedbackModeId: 1 }],
  [null, Cardio, { rpe: null, rir: null, difficulty: 4, feedbackModeId: 1 }],
  [ClientFeedbackMode.Advanced, Strength, { rpe: 8, rir: 2, difficulty: null, feedbackModeId: 2 }],
  [ClientFeedbackMode.Advanced, Mobility, { rpe: null, rir: null, difficulty: null }],
])('in mode %s a set of type %i is rated on one scale', (mode, type, expected) => {
  const set = createSet({ reps: 8, rpe: 8, rir: 2, difficulty: 4 })
  expect(normalizeSetsForFeedbackMode([set], mode, type)).toEqual([{ ...set, ...expected }])
})

/**
 * Replaces the whole prescription of benchPress, since the tests spread these changes shallowly;
 * its strength targets can't leak into cardio or mobility.
 */
const prescribe = (targets: Partial<typeof benchPress.prescription>) => ({
  prescription: { ...emptyPrescription(), sets: 2, ...targets },
})

// Surplus targets show which one wins: the weight of 5 never reaches a cardio set, and a hold of
// 30 seconds beats repsMax 5. Without a hold, reps come from repsMax, or from repsMin when that is
// null.
test.each([
  [
    'strength',
    { individualSetPrescriptions: [ownSet(1, { weight: 70, repsMax: 6 }), ownSet(2)] },
    [
      { weight: 70, reps: 6 },
      { weight: 80, reps: 12 },
    ],
  ],
  [
    'cardio',
    { exerciseTypeId: Cardio, ...prescribe({ sets: 1, durationSeconds: 600, weight: 5 }) },
    [{ durationSeconds: 600 }],
  ],
  [
    'a hold',
    { exerciseTypeId: Mobility, ...prescribe({ holdSeconds: 30, repsMax: 5 }) },
    [{ holdSeconds: 30 }, { holdSeconds: 30 }],
  ],
  [
    'mobility in repetitions',
    { exerciseTypeId: Mobility, ...prescribe({ repsMin: 5 }) },
    [{ reps: 5 }, { reps: 5 }],
  ],
])('done as planned, %s has the sets of the plan', (_, changes, expected) => {
  expect(buildSetsFromPrescription({ ...benchPress, ...changes })).toEqual(
    expected.map((set, index) => createSet({ ...set, setNumber: index + 1 })),
  )
})

const cardio = {
  exerciseTypeId: Cardio,
  ...prescribe({ sets: 3, durationSeconds: 600 }),
}

// One recorded set changes the treatment of the rest. A pulse alone is no result, so {} and avgHr
// 130 both get the planned 600 seconds. Beside a set of 500 seconds, the one with avgHr 150 counts
// as done but gets no planned time, and the empty one is dropped.
test.each([
  ['only those with a result', {}, [{ weight: 80, reps: 8 }, { weight: 80 }], [{ reps: 8 }]],
  [
    'strength sets as they stand in the fields, whatever the plan says',
    {},
    [{ weight: 47.5, reps: 0 }, { weight: 0 }],
    [
      { weight: 47.5, reps: null },
      { weight: null, reps: null },
    ],
  ],
  [
    'others as planned, with all that was measured besides',
    cardio,
    [{}, { avgHr: 130 }],
    [{ durationSeconds: 600 }, { durationSeconds: 600, avgHr: 130 }],
  ],
  [
    'an interval with a pulse beside one with a time',
    cardio,
    [{ durationSeconds: 500 }, { avgHr: 150 }, {}],
    [{ durationSeconds: 500 }, { durationSeconds: null, avgHr: 150 }],
  ],
  ['none where none are shown', cardio, [], []],
])('the sets that were done: %s', (_, changes, shown, expected) => {
  const sets = shown.map((set, index) => createSet({ ...set, setNumber: index + 1 }))
  const done = listDoneSets({ ...benchPress, ...changes }, sets)
  expect(done).toHaveLength(expected.length)
  expect(done).toMatchObject(expected)
})

// The count is undefined, not 0, when the correction leaves no value at all.
test.each([
  ['emptied sets are left out', [{ reps: 8 }, { reps: 8 }], [{ reps: 8 }, { reps: 0 }], 1],
  ['of a farmer’s walk the weights stay', [{ weight: 24 }], [{ weight: 24 }, { weight: 24 }], 2],
  ['sets of which nothing was known stay', [{}, {}], [{}, {}], 2],
  ['an exercise without any value was not done', [{ weight: 24 }], [{ weight: 0 }], undefined],
])('of a correction, %s', (_, recorded, shown, count) => {
  const toSets = (sets: object[]) => sets.map(createSet)
  const sets = listCorrectedSets(benchPress, toSets(recorded), toSets(shown))
  expect(sets?.length).toBe(count)
})
