/*
 * Builds exercises and finds their cards by accessible names, so the tests of the screen share one
 * way to reach a field.
 */
import { page } from 'vitest/browser'

import { benchPress, dumbbellPress } from '@/programs/entry.fixture'

/** An exercise whose name is its id. */
export const exercise = (id: string, order: number) => ({
  ...benchPress,
  id,
  order,
  exerciseName: id,
  originalExerciseId: id,
  allowedSubstitutions: [dumbbellPress],
})

export const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * The heading matches by part of its name: "Жим" finds the card of "Жим гантелей" too.
 */
export const card = (name: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name }) })
export const cardButton = (name: string, label: string) =>
  card(name).getByRole('button', { name: label, exact: true })
export const weight = (name: string) => card(name).getByLabelText('Подход 1, вес, кг')
