/*
 * Checks how a search is normalized and turned into a query string, how regions become muscle
 * groups, and that filtering on the device follows the same parameters.
 */
import { expect, test } from 'vitest'

import { ExerciseType } from '@/domain/exercise'

import { squat } from './exercise.fixture'
import { muscleGroupIdsForRegion } from './regions'
import { buildExerciseSearchParams, normalizeExerciseSearchParams, searchOnDevice } from './search'

// Invalid group ids are dropped and the rest sorted without duplicates. Empty text, empty lists
// and `null` leave no parameter, but blanks and 0 are sent.
test.each([
  [{ muscleGroupIds: [3, 0, 3, -1, 2.5, 2] }, 'muscleGroupIds=2&muscleGroupIds=3'],
  [{ page: 2, searchTerm: '', muscleGroupIds: [], equipmentTypeId: null }, 'page=2'],
  [{ searchTerm: '  ', equipmentTypeId: 0 }, 'searchTerm=++&equipmentTypeId=0'],
])('%j asks for "%s"', (search, query) => {
  expect(String(buildExerciseSearchParams(search))).toBe(query)
})

test('a search without muscle groups is the same as one with an empty list of them', () => {
  expect(normalizeExerciseSearchParams({ page: 1, muscleGroupIds: [0] })).toStrictEqual({ page: 1 })
})

test('a region stands for its muscle groups, no region for all exercises', () => {
  expect(muscleGroupIdsForRegion('back')).toEqual([2, 3, 4, 16])
  expect(muscleGroupIdsForRegion(undefined)).toBeUndefined()
})

// Words may match in any order across name and aliases, and "е" finds "ё". Page 2 of size 1 is
// `slice(1, 2)`, the second exercise.
test.each([
  [{ searchTerm: 'СПЛИТ  болг' }, ['lunge']],
  [{ searchTerm: 'счет' }, ['steps']],
  [{ muscleGroupIds: [11] }, ['lunge']],
  [{ exerciseTypeId: 2 }, ['steps']],
  [{ pageSize: 1, page: 2 }, ['steps']],
] as const)('searched on the device by %j', (search, ids) => {
  const exercises = [
    {
      ...squat,
      id: 'lunge',
      name: 'Болгарские приседания',
      aliases: ['Сплит-присед'],
      muscleGroups: [{ id: 11, name: 'Квадрицепс' }],
    },
    {
      ...squat,
      id: 'steps',
      name: 'Шаги на счёт',
      exerciseTypeId: ExerciseType.Cardio,
      muscleGroups: [],
    },
  ]
  expect(searchOnDevice(exercises, search).items.map(({ id }) => id)).toEqual(ids)
})
