import { MUSCLE_GROUP_LABELS } from '@/domain/exercise'

/** Trained muscle groups by number of sets, in descending order. */
export const listVolume = (sets: Record<string, number>, nameless: string) =>
  Object.entries(sets)
    .map(([id, count]) => ({ id, label: MUSCLE_GROUP_LABELS[Number(id)] ?? nameless + id, count }))
    .filter(({ count }) => count > 0)
    .sort((a, b) => b.count - a.count || Number(a.id) - Number(b.id))
