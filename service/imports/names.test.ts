/*
 * Checks how exercise names are matched, how a type is guessed from a name and its work, and how
 * that work becomes a prescription. The typed cases spread partial work over one shared base, so
 * each states just the values that matter to it.
 */
import { expect, test } from 'vitest'

import { ExerciseType } from '@/domain/exercise'

import { guessType, nameKey } from './names'
import { prescribe } from './prescribe'
import type { Work } from './recognition/work'

test.each([
  ['Жим гантелей лёжа', 'ЖИМ ЛЕЖА С ГАНТЕЛЯМИ', true],
  ['Жим гантелей лёжа', 'Жим гантелей лёжа на наклонной скамье', false],
  ['Сгибание ног лёжа', 'Сгибание ног сидя', false],
])('"%s" and "%s" are one exercise: %s', (one, other, isSame) => {
  expect(nameKey(one) === nameKey(other)).toBe(isSame)
})

const nothing: Work = {
  sets: 3,
  reps: [],
  weights: [],
  seconds: undefined,
  meters: undefined,
  restSeconds: 60,
  rpe: undefined,
  rir: undefined,
}

// «Велосипед» and «Лыжи» match the cardio words, while «Стульчик» matches no word list and becomes
// Mobility because it has 40 seconds and no repetitions. The 8 repetitions of «Лыжи» have no field
// in a cardio prescription, hence the null.
test.each([
  ['Тяга сидя', { reps: [[8, 10]] }, ExerciseType.Strength, { repsMin: 8, repsMax: 10 }],
  ['Стульчик', { seconds: 40 }, ExerciseType.Mobility, { holdSeconds: 40, durationSeconds: null }],
  [
    'Велосипед',
    { seconds: 1200 },
    ExerciseType.Cardio,
    { durationSeconds: 1200, holdSeconds: null },
  ],
  [
    'Лыжи',
    { meters: 5000, reps: [[8, 8]] },
    ExerciseType.Cardio,
    { distanceMeters: 5000, repsMin: null },
  ],
] satisfies [string, Partial<Work>, ExerciseType, object][])(
  '%s gets a type by its name and work',
  (name, work, type, prescription) => {
    expect(guessType(name, { ...nothing, ...work })).toBe(type)
    expect(prescribe({ ...nothing, ...work }, type)).toMatchObject({
      prescription: { sets: 3, restSeconds: 60, ...prescription },
      individualSetPrescriptions: [],
    })
  },
)

test('sets that differ are planned one by one', () => {
  const work: Work = {
    ...nothing,
    reps: [
      [12, 12],
      [10, 10],
      [8, 8],
    ],
    weights: [40],
  }
  const { prescription, individualSetPrescriptions } = prescribe(work, ExerciseType.Strength)
  // The common prescription holds the targets of the first set; the single weight of 40 is
  // repeated in each row below.
  expect(prescription).toMatchObject({ sets: 3, repsMin: 12, weight: 40 })
  expect(
    individualSetPrescriptions.map(({ setNumber, repsMax, weight }) => [
      setNumber,
      repsMax,
      weight,
    ]),
  ).toEqual([
    [1, 12, 40],
    [2, 10, 40],
    [3, 8, 40],
  ])
})
