import { MUSCLE_GROUP_LABELS } from '@/domain/exercise'

/** Muscle groups that are trained, the most trained first. */
export const listVolume = (sets: Record<string, number>, nameless: string) =>
  Object.entries(sets)
    .map(([id, count]) => ({ id, label: MUSCLE_GROUP_LABELS[Number(id)] ?? nameless + id, count }))
    .filter(({ count }) => count > 0)
    .sort((a, b) => b.count - a.count || Number(a.id) - Number(b.id))
