import { toSearchParams } from '@/core/http'
import type { ExerciseType } from '@/domain/exercise'

import { normalizeMuscleGroupIds } from './regions'

/** What the trainer's own exercises and those of the base catalogue are looked for by. */
export interface ExerciseSearchParams {
  /** From 1. */
  page?: number
  pageSize?: number
  searchTerm?: string | null
  /** Exercises that train any of them. */
  muscleGroupIds?: readonly number[] | null
  equipmentTypeId?: number | null
  exerciseTypeId?: ExerciseType | null
}

/** Searches that mean the same share one cached answer. */
export function normalizeExerciseSearchParams(search: ExerciseSearchParams): ExerciseSearchParams {
  const { muscleGroupIds, ...others } = search
  const normalized = normalizeMuscleGroupIds(muscleGroupIds)
  return normalized ? { ...search, muscleGroupIds: normalized } : others
}

export function buildExerciseSearchParams(search: ExerciseSearchParams): URLSearchParams {
  return toSearchParams({ ...normalizeExerciseSearchParams(search) })
}
