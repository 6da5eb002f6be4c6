/*
 * Checks how the sets shown on an exercise card turn into intro sets, and how the summaries made
 * of them read.
 */
import { expect, test } from 'vitest'

import { ExerciseType } from '@/domain/exercise'
import { formatIntroSetSummary } from '@/domain/introSet'
import { emptySet } from '@/domain/workout'

import { toIntroSets } from './cardContent'

test('fields without a number are no zeros, slips and figures that stand ready stay behind, and sets keep their ids', () => {
  const shown = [
    { ...emptySet(1), id: 'first', weight: 0, reps: 0, standsReady: true },
    { ...emptySet(3), weight: 0, reps: 12, difficulty: 2, rpe: 8 },
    { ...emptySet(4), weight: 1005, reps: 8 },
    { ...emptySet(5), weight: 60, reps: 0, standsReady: true },
  ]
  // Standing-ready figures are emptied, weight 0 becomes null and 1005 is left out as a slip. The
  // second set also changes its number from 3 to 2, its place in the list.
  const sets = toIntroSets(shown, ExerciseType.Strength)
  expect(sets).toMatchObject([{ id: 'first' }, { setNumber: 2, weight: null, rpe: null }, {}, {}])
  // This set came without an id, so it gets a random UUID, recognised by its hyphens.
  expect(sets[1]?.id).toMatch(/-/)
  expect(sets.map((set) => formatIntroSetSummary(ExerciseType.Strength, set))).toEqual([
    'Без данных',
    '12 повт. · тяжесть 2/5',
    '8 повт.',
    'Без данных',
  ])
})
