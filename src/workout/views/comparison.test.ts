/*
 * Builds two days from a few exercises and checks the text that tells the change of each row. All
 * exercises share the fixture's entry id, so they fall into one row unless a replacement separates
 * them.
 */
import { expect, test } from 'vitest'

import { compareDays, describeProgress } from './comparison'
import { createDay, createExercise } from './days.fixture'
import type { RecordedExercise } from './recordedDay'

/**
 * Volume 40 × 10 = 400 kg, against 500 kg for the heavier one: a change of 100 is +25% seen from
 * 400, but -20% seen from 500.
 */
const lighter = createExercise({ load: [40, 10] })
const heavier = createExercise({ load: [50, 10] })
const dumbbells = {
  exerciseId: 'dumbbell press',
  exerciseName: 'Жим гантелей',
  exerciseTypeId: 1,
} as NonNullable<typeof lighter.performedExercise>
/**
 * Same entry but another exercise performed, so it gets a row of its own with 30 × 10 = 300 kg.
 */
const replaced = createExercise({ load: [30, 10], performedExercise: dumbbells })
const rowing = createExercise({ exerciseTypeId: 2, load: [1, 1] })

test.each<[string, RecordedExercise[], RecordedExercise[], (string | undefined)[]]>([
  ['more', [lighter], [heavier], ['+100 кг (+25%)']],
  ['less', [heavier], [lighter], ['-100 кг (-20%)']],
  ['the same date on both sides', [heavier], [heavier], ['без изменений']],
  ['done only later', [], [heavier], ['+500 кг']],
  ['done only before', [heavier], [], ['-500 кг (-100%)']],
  ['without a weight, only later', [], [createExercise()], ['новая запись']],
  ['without a weight, only before', [createExercise()], [], ['нет после']],
  ['another exercise in its place', [heavier], [replaced], ['-500 кг (-100%)', '+300 кг']],
  ['skipped after all', [heavier], [{ ...heavier, status: 'Skipped' }], ['-500 кг (-100%)']],
  ['not told in kilograms', [rowing], [{ ...rowing, sets: [] }], [undefined]],
])('tells the change of an exercise: %s', (_, before, after, expected) => {
  const rows = compareDays(createDay(...before), createDay(...after))
  // An exercise without a volume has no change to describe and yields undefined here.
  const texts = rows.map((row) => describeProgress(row)?.text.replace('\u00a0', ' '))
  expect(texts).toEqual(expected)
})
