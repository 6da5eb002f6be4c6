/*
 * Checks the starting targets of a new exercise, when a set counts as recorded, and when an entry
 * has a weight to show.
 */
import { expect, test } from 'vitest'

import {
  defaultPrescriptionForType,
  emptyPrescription,
  hasAnyWeight,
  isSetRecorded,
} from './prescription'

/**
 * The number of sets stays at 1, as in the empty prescription.
 */
const strength = { ...emptyPrescription(), repsMin: 8, repsMax: 12, restSeconds: 120 }

// A missing type gets the same targets as type 1.
test.each([
  [1, strength],
  [null, strength],
  [2, { ...emptyPrescription(), durationSeconds: 1200, targetHrMin: 120, targetHrMax: 140 }],
  [3, { ...emptyPrescription(), sets: 2, restSeconds: 30, holdSeconds: 30 }],
] as const)('a new exercise of type %s starts with the usual targets', (typeId, expected) => {
  expect(defaultPrescriptionForType(typeId)).toEqual(expected)
})

test('a set counts as recorded once something was done, not by its weight', () => {
  // The weight of 60 and the duration of 0 must both be ignored: only a figure above 0 counts as
  // done.
  const empty = {
    weight: 60,
    reps: null,
    durationSeconds: 0,
    distanceMeters: null,
    holdSeconds: null,
  }
  expect(isSetRecorded(empty)).toBe(false)
  expect(isSetRecorded({ ...empty, reps: 1 })).toBe(true)
  expect(isSetRecorded({ ...empty, holdSeconds: 20 })).toBe(true)
})

// A set of 0 kg counts because weights are compared with null, not tested for truth. One weight is
// enough, whether it belongs to the exercise or to a single set.
test.each([
  ['none anywhere', null, null, 1, false],
  ['the body itself', null, null, 5, true],
  ['a set of 0 kg', null, 0, 1, true],
  ['one for all sets', 40, null, null, true],
] as const)('weight to show: %s', (_, weight, setWeight, equipmentTypeId, expected) => {
  const entry = {
    prescription: { weight },
    individualSetPrescriptions: [{ weight: setWeight }],
    equipmentTypeId,
  }
  expect(hasAnyWeight(entry)).toBe(expected)
})
