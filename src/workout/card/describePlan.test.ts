/*
 * Checks the one-line text of a plan for strength, cardio and mobility entries. Each row pairs the
 * expected line with a bench press entry whose type, targets or sets are replaced, and the
 * expected line doubles as the name of the test.
 */
import { expect, test } from 'vitest'

import { EquipmentType, ExerciseType } from '@/domain/exercise'
import { emptyPrescription, type Prescription } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { benchPress, ownSet } from '@/programs/entry.fixture'

import { describePlan } from './describePlan'

/**
 * Targets start from the empty prescription with 3 sets, so a row shows just what it names.
 * `changes` is spread last and may override anything set before it.
 */
const plan = (
  exerciseTypeId: ExerciseType,
  targets: Partial<Prescription>,
  changes: Partial<ProgramDayEntry> = {},
): ProgramDayEntry => ({
  ...benchPress,
  exerciseTypeId,
  prescription: { ...emptyPrescription(), sets: 3, ...targets },
  ...changes,
})
const { Strength, Cardio, Mobility } = ExerciseType
const reps = { repsMin: 10, repsMax: 12 }
/**
 * Three rows of their own with equal figures must collapse into the same line as a plain plan of
 * 45 kg.
 */
const alike = [1, 2, 3].map((number) => ownSet(number, { weight: 45 }))

test.each([
  ['3 × 10-12 @ 45\u00A0кг', plan(Strength, { ...reps, weight: 45 })],
  ['3 × 10-12 @ 45\u00A0кг', plan(Strength, reps, { individualSetPrescriptions: alike })],
  [
    '3 × 10 @ Свой вес',
    plan(Strength, { repsMin: 10, repsMax: 10 }, { equipmentTypeId: EquipmentType.Bodyweight }),
  ],
  [
    '45×10-12 / 45×10-12 / 40×15',
    plan(Strength, reps, {
      individualSetPrescriptions: [
        ...alike.slice(0, 2),
        ownSet(3, { weight: 40, repsMin: 15, repsMax: 15 }),
      ],
    }),
  ],
  [
    '3 × 20мин · 2 км · ЧСС 120-140 уд/мин',
    plan(Cardio, {
      durationSeconds: 1200,
      distanceMeters: 2000,
      targetHrMin: 120,
      targetHrMax: 140,
    }),
  ],
  ['3 × 2 км', plan(Cardio, { distanceMeters: 2000 })],
  ['3 × удержание 45с', plan(Mobility, { holdSeconds: 45 })],
  ['3 × 10-12', plan(Mobility, reps)],
])('%s', (text, entry) => {
  expect(describePlan(entry)).toBe(text)
})
