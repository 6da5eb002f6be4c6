import { toSearchParams } from '@/core/http'
import type { Exercise, ExercisePage, ExerciseType, SystemExercise } from '@/domain/exercise'

import { normalizeMuscleGroupIds } from './regions'

/** Search parameters for the trainer's own exercises and the base catalogue. */
export interface ExerciseSearchParams {
  /** The page number, starting at 1. */
  page?: number
  pageSize?: number
  searchTerm?: string | null
  /** Finds exercises that train at least one of these groups. */
  muscleGroupIds?: readonly number[] | null
  equipmentTypeId?: number | null
  exerciseTypeId?: ExerciseType | null
}

/** Gives equivalent searches the same form, so that they share one cache key. */
export function normalizeExerciseSearchParams(search: ExerciseSearchParams): ExerciseSearchParams {
  const { muscleGroupIds, ...others } = search
  const normalized = normalizeMuscleGroupIds(muscleGroupIds)
  return normalized ? { ...search, muscleGroupIds: normalized } : others
}

export function buildExerciseSearchParams(search: ExerciseSearchParams): URLSearchParams {
  return toSearchParams({ ...normalizeExerciseSearchParams(search) })
}

const plain = (text: string): string => text.toLocaleLowerCase('ru').replaceAll('ё', 'е')

/** Whether every word of the search stands somewhere in the texts. */
export function containsWords(texts: readonly string[], search: string): boolean {
  const searched = plain(texts.join(' '))
  return plain(search)
    .split(/\s+/)
    .every((word) => searched.includes(word))
}

/** The page that the service would find, from exercises that are on the device. */
export function searchOnDevice<Found extends Exercise | SystemExercise>(
  exercises: readonly Found[],
  { page = 1, pageSize = 20, searchTerm, ...search }: ExerciseSearchParams,
): ExercisePage<Found> {
  const { muscleGroupIds, equipmentTypeId, exerciseTypeId } = search
  const found = exercises.filter((exercise) => {
    const names = [exercise.name, ...('aliases' in exercise ? exercise.aliases : [])]
    return (
      containsWords(names, searchTerm ?? '') &&
      (!muscleGroupIds || exercise.muscleGroups.some(({ id }) => muscleGroupIds.includes(id))) &&
      (!equipmentTypeId || exercise.equipmentTypeId === equipmentTypeId) &&
      (!exerciseTypeId || exercise.exerciseTypeId === exerciseTypeId)
    )
  })
  const items = found.slice((page - 1) * pageSize, page * pageSize)
  return { items, totalCount: found.length, pageSize }
}
