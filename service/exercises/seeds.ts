/*
 * Fills a trainer's library with sample exercises, or completes it for given plans. Plans refer to
 * exercises by name, and ids are derived from trainer and name, so both ways arrive at the same id
 * for the same exercise. Catalogue exercises and the extra ones listed here go through the same
 * cloning function.
 */
import { ExerciseType, type SystemExercise } from '@/domain/exercise'

import { idFor } from '../ids'
import type { PlanSeed } from '../programs/seeds/planning'
import { createRandom } from '../seeds/random'
import { baseCatalogue, readExercises } from './catalogue'
import { cloneSystemExercise, exercises } from './library'
import { ownCardioExercises, ownMobilityExercises, ownStrengthExercises } from './ownExercises'

const ownExercises = [
  ...readExercises(ownStrengthExercises, ExerciseType.Strength),
  ...readExercises(ownCardioExercises, ExerciseType.Cardio),
  ...readExercises(ownMobilityExercises, ExerciseType.Mobility),
]

export function exerciseId(trainerId: string, name: string): string {
  return idFor('exercise', trainerId, name)
}

/**
 * Includes the alternatives of each planned exercise, which are given either as a plain name or as
 * an object with one. Names that occur repeatedly are merged.
 */
function namesIn(plans: readonly PlanSeed[]): Set<string> {
  const planned = plans.flatMap((plan) => plan.days.flatMap((day) => day.exercises.flat()))
  return new Set(
    planned.flatMap(({ name, instead = [] }) => [
      name,
      ...instead.map((other) => (typeof other === 'string' ? other : other.name)),
    ]),
  )
}

/** A library with clones of all exercises that the plans need, a few others, and own exercises. */
export function seedLibrary(trainerId: string, plans: readonly PlanSeed[], since: string): void {
  const random = createRandom(`library ${trainerId}`)
  const needed = namesIn(plans)
  const cloned = baseCatalogue.filter(({ name }) => needed.has(name) || random.chance(0.2))
  // Minutes start at 10 so that they always have two digits, as the timestamp needs.
  const add = (exercise: SystemExercise): string =>
    cloneSystemExercise(exercise, {
      id: exerciseId(trainerId, exercise.name),
      trainerId,
      createdOnUtc: `${since}T09:${random.integer(10, 59)}:00.000Z`,
    }).id

  for (const id of cloned.map(add)) if (random.chance(0.2)) linkVideo(id)
  for (const id of ownExercises.map(add)) {
    // Cloning recorded the source's id, but these exercises aren't in the base catalogue, so the
    // link is cleared.
    exercises.update(id, { systemExerciseId: null })
    if (random.chance(0.6)) linkVideo(id)
  }
  // Comes after the random links, because an uploaded video replaces the linked one.
  for (const [name, videoKey] of Object.entries(uploadedVideos)) {
    exercises.update(exerciseId(trainerId, name), { videoKey, videoUrl: null })
  }
}

/** Clones what the plans need and the trainer doesn't have yet. */
export function addMissingExercises(trainerId: string, plans: readonly PlanSeed[]): void {
  const needed = namesIn(plans)
  for (const exercise of baseCatalogue.filter(({ name }) => needed.has(name))) {
    const id = exerciseId(trainerId, exercise.name)
    // Leaves an existing row alone, so the trainer's edits survive, and a deleted exercise stays
    // deleted.
    if (exercises.get(id)) continue
    cloneSystemExercise(exercise, { id, trainerId, createdOnUtc: new Date().toISOString() })
  }
}

/** Videos by exercise. */
const uploadedVideos = {
  'Приседания с паузой': 'videos/squat.mp4',
  'Махи с паузой вверху': 'videos/raise.mp4',
  'Сгибание рук «21»': 'videos/curl.mp4',
}

/**
 * Links to a search for the exercise's technique rather than to a particular video. The name is
 * encoded, as it contains spaces and Cyrillic letters.
 */
function linkVideo(id: string): void {
  const query = encodeURIComponent(`${exercises.get(id)?.name} техника`)
  exercises.update(id, { videoUrl: `https://rutube.ru/search/?query=${query}` })
}
