/*
 * Groups progress photos for comparison: their distinct dates, the poses found on two given dates
 * with their photos side by side, and the poses that can fill a collage. Poses come in the order
 * in which they first appear.
 */
import type { LocalDate } from '@/core/dates'
import type { ProgressPhoto } from '@/domain/progress'

import type { Side } from './chosenDates'

/** Distinct dates, oldest first. */
export const listDates = (photos: readonly ProgressPhoto[]): LocalDate[] =>
  [...new Set(photos.map(({ photoDate }) => photoDate))].toSorted()

const listPoses = (photos: readonly ProgressPhoto[]): number[] => [
  ...new Set(photos.map(({ poseId }) => poseId)),
]

export interface ComparedPose {
  id: number
  name: string
  photos: Partial<Record<Side, ProgressPhoto>>
}

/**
 * A pose found on just one of the dates is kept, with the other side undefined. If a date has
 * several photos of a pose, the first in the list counts.
 */
export function comparePoses(
  photos: readonly ProgressPhoto[],
  dates: Record<Side, LocalDate>,
): ComparedPose[] {
  const [before, after] = [dates.before, dates.after].map((date) =>
    photos.filter(({ photoDate }) => photoDate === date),
  )
  return listPoses([...(before ?? []), ...(after ?? [])]).map((id) => {
    const isOfPose = ({ poseId }: ProgressPhoto) => poseId === id
    const pair = { before: before?.find(isOfPose), after: after?.find(isOfPose) }
    // The id also replaces an empty name, which `??` would let through.
    return { id, name: (pair.before ?? pair.after)?.poseName || String(id), photos: pair }
  })
}

export interface CollagePose {
  id: number
  name: string
  photos: ProgressPhoto[]
}

/** Poses with photos of at least two dates, which a collage needs. */
export const listCollagePoses = (photos: readonly ProgressPhoto[]): CollagePose[] =>
  listPoses(photos)
    .map((id) => {
      const ofPose = photos.filter(({ poseId }) => poseId === id)
      return { id, name: ofPose[0]?.poseName || String(id), photos: ofPose }
    })
    .filter((pose) => listDates(pose.photos).length > 1)
