/*
 * Collects weight, girths and photo keys as the trainer enters them, and turns them into a
 * submission when read is called. Girths and photos are kept in maps by id, so entering one again
 * replaces it.
 */
import { computed, reactive, ref } from 'vue'

import type { TrainerCheckinSubmission } from '@/domain/checkin'
import { useFileUpload } from '@/media/useFileUpload'

import { usePosePhotos } from '../fields/usePosePhotos'

const unlessEmpty = <Item>(items: Item[]): Item[] | undefined =>
  items.length > 0 ? items : undefined

/** The values of a check-in that the trainer fills in for a client. */
export function useTrainerReport(clientId: string) {
  const weight = ref<number | null>(null)
  // Keyed by point id as text; read turns the keys back into numbers.
  const girths = reactive(new Map<string, number>())
  /** Storage keys of uploaded photos by pose. */
  const stored = ref(new Map<string, string>())

  const { uploadFile } = useFileUpload({ targetClientId: clientId })
  const photos = usePosePhotos({
    stored,
    // Deleting first moves a replaced photo to the end of the map; without a key the photo is just
    // removed.
    keep(poseId, key) {
      stored.value.delete(String(poseId))
      if (key !== undefined) stored.value.set(String(poseId), key)
    },
    upload: async (photo, signal) => (await uploadFile(photo, 'checkin-photo', signal)).key,
    failure: 'Не удалось загрузить фото',
  })

  return {
    weight,
    girths,
    photos,
    // Null clears a girth, but 0 is kept: it counts as a change, not as something to send.
    enterGirth(pointId: number, value: number | null): void {
      if (value === null) girths.delete(String(pointId))
      else girths.set(String(pointId), value)
    },
    isChanged: computed(
      () => weight.value !== null || girths.size > 0 || photos.takenSlots.value.length > 0,
    ),
    /** Whether there is anything to send. */
    hasContent: computed(
      () =>
        Number(weight.value) > 0 ||
        photos.takenSlots.value.length > 0 ||
        [...girths.values()].some((value) => value > 0),
    ),
    // Zeros and empty lists become undefined: a weight of 0 with girths of 0 and 70 sends just the
    // 70.
    read: (): TrainerCheckinSubmission => ({
      weight: weight.value || undefined,
      photos: unlessEmpty(
        [...stored.value].map(([poseId, url]) => ({ url, poseId: Number(poseId) })),
      ),
      measurements: unlessEmpty(
        [...girths]
          .filter(([, value]) => value > 0)
          .map(([pointId, value]) => ({ measurementPointId: Number(pointId), value })),
      ),
    }),
  }
}
