/*
 * Checks how alternatives of an exercise are removed and promoted, above all what happens to the
 * prescriptions. The fixture has one alternative of each kind: `b` follows the main exercise and
 * `c` has work of its own.
 */
import { expect, test } from 'vitest'

import { emptyPrescription } from '@/domain/prescription'

import { addAlternative, promoteAlternative, removeAlternative } from './alternatives'
import type { PlannedExercise, PlannedWork } from './plan'
import { exercisesOf } from './plans.fixture'

/**
 * The 40 seconds of hold make this work recognisable after a swap.
 */
const ownWork: PlannedWork = {
  prescription: { ...emptyPrescription(), holdSeconds: 40 },
  intensityTechniqueId: 0,
  individualSetPrescriptions: [],
}

function exerciseWithAlternatives(): PlannedExercise {
  const [exercise] = exercisesOf('A')
  if (!exercise) throw new Error('No exercise')
  const withFirst = addAlternative(exercise, { id: 'b', exerciseId: 'B', ownWork: null })
  return addAlternative(withFirst, { id: 'c', exerciseId: 'C', ownWork })
}

// With `b` gone, `c` moves from the second place to the first.
test('alternatives are numbered anew when one is removed', () => {
  const { alternatives } = removeAlternative(exerciseWithAlternatives(), 'b')
  expect(alternatives).toMatchObject([{ id: 'c', order: 1 }])
})

test('a promoted alternative that follows the main exercise changes places with it', () => {
  const before = exerciseWithAlternatives()
  const after = promoteAlternative(before, 'b')
  // The entry keeps its id `A` although it now holds exercise `B`; only the exercise has changed,
  // not the prescription.
  expect(after).toMatchObject({ id: 'A', exerciseId: 'B', prescription: before.prescription })
  expect(after.alternatives[0]).toEqual({ id: 'b', order: 1, exerciseId: 'A', ownWork: null })
})

test('each keeps its own prescription when the alternative has one', () => {
  const before = exerciseWithAlternatives()
  const after = promoteAlternative(before, 'c')
  expect(after).toMatchObject({ exerciseId: 'C', prescription: { holdSeconds: 40 } })
  // The former main exercise takes its prescription along, as it would otherwise follow the work
  // that came with `C`.
  expect(after.alternatives[1]).toMatchObject({
    exerciseId: 'A',
    ownWork: { prescription: before.prescription },
  })
  // Promoting the same alternative twice restores the start, so a swap loses nothing.
  expect(promoteAlternative(after, 'c')).toEqual(before)
})
