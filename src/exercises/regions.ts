/** Regions of the body for filters, each with its muscle groups. */
export const MUSCLE_REGIONS = [
  { id: 'chest', label: 'Грудь', muscleGroupIds: [1] },
  { id: 'back', label: 'Спина', muscleGroupIds: [2, 3, 4, 16] },
  { id: 'shoulders', label: 'Плечи', muscleGroupIds: [5, 6, 7] },
  { id: 'arms', label: 'Руки', muscleGroupIds: [8, 9, 10] },
  { id: 'legs', label: 'Ноги', muscleGroupIds: [11, 12, 13, 14] },
  { id: 'core', label: 'Кор', muscleGroupIds: [15] },
] as const

export type MuscleRegion = (typeof MUSCLE_REGIONS)[number]['id']

const findRegion = (region: MuscleRegion | undefined) =>
  MUSCLE_REGIONS.find(({ id }) => id === region)

/** Sorts and deduplicates ids, so that equal filters share one cache key; undefined for an empty list. */
export function normalizeMuscleGroupIds(
  ids: readonly number[] | null | undefined,
): number[] | undefined {
  const valid = new Set(ids?.filter((id) => Number.isInteger(id) && id > 0))
  return valid.size > 0 ? [...valid].sort((a, b) => a - b) : undefined
}

export function muscleGroupIdsForRegion(region: MuscleRegion | undefined): number[] | undefined {
  return normalizeMuscleGroupIds(findRegion(region)?.muscleGroupIds)
}

export function muscleRegionLabel(region: MuscleRegion | undefined): string | undefined {
  return findRegion(region)?.label
}
