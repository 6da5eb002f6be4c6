/*
 * Turns stored sets into short Russian text, with the figures of a set joined by dots and the sets
 * by commas.
 */
import { formatDistance, formatDuration } from '@/domain/prescriptionFormats'

import type { StoredSet } from './sessions'

const kilograms = new Intl.NumberFormat('ru')

/**
 * Zeros are dropped like missing figures. A weight appears only in front of repetitions, and a set
 * without any figure vanishes from the list.
 */
function describeSet({ weight, reps, durationSeconds, distanceMeters, holdSeconds }: StoredSet) {
  const load = weight ? `${kilograms.format(weight)} кг × ` : ''
  return [
    reps && load + reps,
    durationSeconds && formatDuration(durationSeconds),
    distanceMeters && formatDistance(distanceMeters),
    holdSeconds && formatDuration(holdSeconds),
  ]
    .filter(Boolean)
    .join(' · ')
}

/** "60 кг × 8, 60 кг × 7", for notifications and lists. */
export const describeSets = (sets: readonly StoredSet[]): string =>
  sets.map(describeSet).filter(Boolean).join(', ')
