/*
 * Searches one small catalogue by type, region and text, and compares the names found under each
 * section title.
 */
import { expect, test } from 'vitest'

import { ExerciseType, type Exercise, type SystemExercise } from '@/domain/exercise'
import { squat } from '@/exercises/exercise.fixture'

import { searchCatalogue } from './searchCatalogue'

const chest = [{ id: 1, name: 'Грудь' }]
/**
 * The name serves as the id too, so a `systemExerciseId` below can point to a base exercise by its
 * name.
 */
const own = (name: string, changes: Partial<Exercise> = {}): Exercise => ({
  ...squat,
  id: name,
  name,
  muscleGroups: chest,
  ...changes,
})
const base = (name: string, changes: Partial<SystemExercise> = {}): SystemExercise => ({
  ...own(name),
  exerciseTypeId: ExerciseType.Strength,
  aliases: [],
  ...changes,
})

const catalogue = {
  trainerExercises: [
    own('Мой жим', { systemExerciseId: 'Жим лёжа' }),
    own('Без типа', { exerciseTypeId: null, muscleGroups: [] }),
  ],
  systemExercises: [
    base('Жим лёжа'),
    base('Присед', { muscleGroups: [{ id: 11, name: 'Квадрицепс' }] }),
    base('Бег', { exerciseTypeId: ExerciseType.Cardio, muscleGroups: [] }),
  ],
}

// An exercise without a type counts as strength, and ' КВАДР' finds the squat through its muscle
// group. 'жим лёжа' finds nothing: the trainer's copy hides the base exercise although its own
// name, 'Мой жим', doesn't match.
test.each([
  [{}, { Тренерские: ['Мой жим', 'Без типа'], 'Базовая библиотека': ['Присед'] }],
  [{ region: 'chest' as const }, { Тренерские: ['Мой жим'] }],
  [{ text: ' КВАДР' }, { 'Базовая библиотека': ['Присед'] }],
  [{ text: 'жим лёжа' }, {}],
  [{ type: ExerciseType.Cardio }, { 'Базовая библиотека': ['Бег'] }],
])('looked for by %o', (search, expected) => {
  const asked = { type: ExerciseType.Strength, region: undefined, text: '', ...search }
  const found = searchCatalogue(catalogue, asked).map(({ title, exercises }) => [
    title,
    exercises.map(({ name }) => name),
  ])
  // A section without matches must be absent altogether; an empty list under its title would fail
  // here.
  expect(Object.fromEntries(found)).toEqual(expected)
})
