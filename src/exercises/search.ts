import { toSearchParams } from '@/core/http'
import type { ExerciseType } from '@/domain/exercise'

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
