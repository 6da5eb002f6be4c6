/*
 * Checks what stands in the fields of a strength exercise before anyone types, and how the
 * previous result, a deload, a changed plan or a technique alters it. Most tests build an entry
 * and an earlier result, prefill the sets and compare the weights in order. The rest look at one
 * added set, at the comparison of dates behind a changed plan, and at copying the last time's
 * sets.
 */
import { expect, test } from 'vitest'

import { type IndividualSetPrescription } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { IntensityTechnique } from '@/domain/technique'
import type { WorkoutResult } from '@/domain/workout'
import { benchPress, ownSet } from '@/programs/entry.fixture'

import { createResult, createSet } from '../sets.fixture'
import { copyPrevious, isPlanUpdated, prefillSet, prefillSets } from './prefill'

/**
 * Done with 6 repetitions where the plan's upper bound is 12, so the repetitions tell which source
 * was used.
 */
const lifted = (weights: number[], changes: Partial<WorkoutResult> = {}): WorkoutResult =>
  createResult({
    recordedDate: '2026-04-09',
    createdOnUtc: '2026-04-09T10:00:00Z',
    sets: weights.map((weight, index) => createSet({ setNumber: index + 1, weight, reps: 6 })),
    ...changes,
  })

const plan = (sets: number, changes: Partial<ProgramDayEntry> = {}): ProgramDayEntry => ({
  ...benchPress,
  prescription: { ...benchPress.prescription, sets, weight: 100 },
  ...changes,
})
const drops = { intensityTechniqueId: IntensityTechnique.DropSet }
const myoReps = { intensityTechniqueId: IntensityTechnique.MyoReps }
const activation = { ...myoReps, weight: 60 }
/**
 * Later than the day of `lifted`, so the plan counts as changed since then.
 */
const updated = { prescriptionModifiedOnUtc: '2026-04-12T08:00:00Z' }
const toRows = (weights: number[], targets: Partial<IndividualSetPrescription>) =>
  weights.map((weight, index) => ownSet(index + 1, { weight, ...targets }))

// Lowering takes 80 % and rounds to 2.5 kg: 102.5 gives 82, then 82.5; 57.5 gives 46, then 45; 1
// would round to 0 and stays 1. Sets beyond the previous result take the plan's 100, or 80 in a
// deload. Among the last drops, the recorded third 70 only repeats the second and gives way to 53.
test.each([
  ['as the last time, then as planned', plan(4), lifted([90, 85]), false, [90, 85, 100, 100]],
  [
    'lowered in steps of plates',
    plan(4),
    lifted([100, 102.5, 57.5, 90]),
    true,
    [80, 82.5, 45, 72.5],
  ],
  ['a weight with nothing below it', plan(1), lifted([1]), true, [1]],
  ['not lowered twice', plan(3), lifted([80, 80], { isDeload: true }), true, [80, 80, 80]],
  ['new targets, lowered', plan(1, updated), lifted([60], { isDeload: true }), true, [80]],
  ['drops without a plan of their own', plan(3, drops), null, false, [100, 75, 56]],
  [
    'planned drops',
    plan(3, { ...drops, individualSetPrescriptions: toRows([100, 80, 50], drops) }),
    null,
    false,
    [100, 80, 50],
  ],
  ['the last drops', plan(3, drops), lifted([90, 70, 70]), false, [90, 70, 53]],
  ['mini-sets', plan(3, myoReps), lifted([40, 30, 30]), false, [40, 40, 40]],
  [
    'myo-reps after a plain set',
    plan(3, { individualSetPrescriptions: [ownSet(1), ownSet(2, activation), ownSet(3, myoReps)] }),
    null,
    false,
    [100, 60, 60],
  ],
  ['of an unknown technique', plan(2, { intensityTechniqueId: 9 }), lifted([90]), false, [90, 100]],
])('weights stand ready: %s', (_, entry, previous, isDeload, weights) => {
  const sets = prefillSets({ entry, previous, isDeload })
  expect(sets.map(({ weight }) => weight)).toEqual(weights)
})

/**
 * Another entry of the same exercise: its result is used only where the plan names no weight.
 */
const thursday = { exerciseEntryId: 'bench press on Thursdays' }
const noWeight = { prescription: { ...benchPress.prescription, weight: null } }

// Two sets were done and three are planned, so without a planned weight the third repeats the 85
// before it. Repetitions show the source: 12 where the plan leads, 6 where the earlier result is
// taken as it was.
test.each([
  [
    'the last weight stays where new targets name none',
    { ...noWeight, ...updated },
    {},
    [90, 85, 85],
    12,
  ],
  ['a planned weight comes with its repetitions', {}, thursday, [80, 80, 80], 12],
  ['else another day counts as it was', noWeight, thursday, [90, 85, 85], 6],
  ['so it does in a plan that is new', { ...noWeight, ...updated }, thursday, [90, 85, 85], 6],
  ['after a deload the plan counts', {}, { isDeload: true }, [80, 80, 80], 12],
  ['and without one, the weight of the deload', noWeight, { isDeload: true }, [90, 85, 85], 12],
])('%s', (_, targets, changes, weights, reps) => {
  const source = { entry: { ...benchPress, ...targets }, previous: lifted([90, 85], changes) }
  const sets = prefillSets({ ...source, isDeload: false })
  expect(sets.map(({ weight }) => weight)).toEqual(weights)
  expect(sets[0]).toMatchObject({ reps })
})

test('one more drop follows from the set before it, to failure', () => {
  const source = { entry: plan(1, drops), previous: null, isDeload: false }
  // The plan has a single set, yet the second still follows the technique, down from 50 to 38.
  const added = prefillSet(source, [createSet({ weight: 50 })])
  expect(added).toMatchObject({ setNumber: 2, weight: 38, reps: 12, rpe: 10, rir: 0 })
})

test('after a set that was not done, one more does not take the number of the last', () => {
  const sets = [createSet({ setNumber: 1 }), createSet({ setNumber: 3 })]
  const source = { entry: plan(3), previous: null, isDeload: false }
  expect(prefillSet(source, sets)).toMatchObject({ setNumber: 4 })
})

// The last result was created at 10:00, so a change at 18:00 the same day counts and one at 09:00
// doesn't. A missing date never counts.
test.each([
  ['', undefined, false],
  ['later on the day of the last time', '2026-04-09T18:00:00Z', true],
  ['before the last time', '2026-04-09T09:00:00Z', false],
])('a plan changed %s', (_, prescriptionModifiedOnUtc, isUpdated) => {
  expect(isPlanUpdated(plan(1, { prescriptionModifiedOnUtc }), lifted([60]))).toBe(isUpdated)
})

test('a copy fills the sets that are there, by their places', () => {
  const sets = [createSet({ weight: 50, difficulty: 2 }), createSet({ setNumber: 2, weight: 50 })]
  const last = lifted([100, 90, 80])
  // In a deload 100 becomes 80 and 90 becomes 72.5. The third earlier set has no place to go, and
  // the entered difficulty stays.
  expect(copyPrevious(sets, last, true)).toMatchObject([
    { weight: 80, reps: 6, difficulty: 2 },
    { weight: 72.5, reps: 6 },
  ])
  // With one earlier set, the second field keeps its own 50.
  expect(copyPrevious(sets, { ...last, sets: last.sets.slice(0, 1) }, false)).toMatchObject([
    { weight: 100 },
    { weight: 50 },
  ])
})
