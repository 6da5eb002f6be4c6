/*
 * Turns the photos sent with a check-in into sorted lightbox entries with a pose name and a date.
 */
import { formatDateInTimeZone } from '@/core/dates'
import type { Checkin, CheckinData } from '@/domain/checkin'
import type { PoseTemplate } from '@/domain/progress'
import type { LightboxPhoto } from '@/media/PhotoLightbox.vue'

export interface CheckinPhoto extends LightboxPhoto {
  poseId: number
}

type SentPhoto = CheckinData['photos'][number]

/** The photos of a check-in in the order of the poses; those of unknown poses come last. */
export function listCheckinPhotos(
  { data, submittedOnUtc, dueDate }: Checkin,
  poses: readonly PoseTemplate[] = [],
  timeZone?: string | null,
): CheckinPhoto[] {
  // With poses 3 and 5, a photo of pose 5 gets place 1 and one of pose 9 gets place 2. That is
  // past the end, so its name falls back to "9".
  const placeOf = ({ poseId }: SentPhoto) => {
    const place = poses.findIndex(({ id }) => id === poseId)
    return place === -1 ? poses.length : place
  }
  // Sorting a copy leaves the check-in unchanged, and photos with equal places keep their order.
  return (data?.photos ?? [])
    .toSorted((a, b) => placeOf(a) - placeOf(b))
    .map((photo) => ({
      ...photo,
      poseName: poses[placeOf(photo)]?.name ?? String(photo.poseId),
      photoDate: submittedOnUtc
        ? formatDateInTimeZone(new Date(submittedOnUtc), timeZone)
        : dueDate,
    }))
}
