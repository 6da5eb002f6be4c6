import { computed, reactive, ref } from 'vue'

import { ApiError } from '@/core/errors'
import { ONBOARDING_PHOTO_SLOTS, type OnboardingPhoto } from '@/domain/onboarding'
import { usePhotoSlots } from '@/media/usePhotoSlots'

import { onboardingLinksApi } from '../api'
import type { PublicCapability } from '../publicCapability'

export const JOIN_POSE_OPTIONS = [
  { id: 1, label: 'Спереди' },
  { id: 2, label: 'Сбоку' },
  { id: 3, label: 'Сзади' },
]

/** The default pose of a new photo, by the number of existing photos. */
const DEFAULT_POSE_BY_POSITION = [1, 2, 3, 1]

/** The start photos of a registration. Each is uploaded as soon as it is chosen. */
export function useStartPhotos(
  { code, id: uploadAttemptId }: PublicCapability,
  /** Shows why an upload failed if the registration would fail for the same reason; '' clears the text. */
  tellRefusal: (text: string) => void,
) {
  const keys = reactive(new Map<string, string>())
  const slots = usePhotoSlots({
    stored: computed(() => keys),
    keep(slot, key) {
      if (key) keys.set(String(slot), key)
      else keys.delete(String(slot))
    },
    async upload(file, signal, slot) {
      tellRefusal('')
      try {
        return await onboardingLinksApi.uploadPhoto(code, { uploadAttemptId, slot, file, signal })
      } catch (error) {
        if (error instanceof ApiError) tellRefusal(error.message)
        throw error
      }
    },
    texts: {
      wrongType: 'Допускаются только фото JPEG, PNG или WebP',
      empty: 'Пустой файл нельзя загрузить',
      tooLarge: 'Фото больше 5 МБ',
      failure: 'Не удалось загрузить фото',
    },
  })

  /** Photo slots in the order of adding; a slot may still be without a photo. */
  const places = ref<{ slot: number; poseId: number }[]>([])
  const photos = computed(() => places.value.filter(({ slot }) => slots.find(slot)))

  return {
    slots,
    photos,
    canAdd: computed(() => photos.value.length < ONBOARDING_PHOTO_SLOTS.length),
    async add(): Promise<void> {
      const taken = photos.value.map(({ slot }) => slot)
      const slot = ONBOARDING_PHOTO_SLOTS.find((number) => !taken.includes(number))
      if (!slot || slots.isUploading.value) return
      places.value = [
        ...photos.value,
        { slot, poseId: DEFAULT_POSE_BY_POSITION[taken.length] ?? 1 },
      ]
      await slots.take(slot)
    },
    read: (): OnboardingPhoto[] =>
      photos.value.flatMap(({ slot, poseId }) => {
        const key = keys.get(String(slot))
        return key ? [{ key, poseId, uploadSlot: slot }] : []
      }),
  }
}

export type StartPhotos = ReturnType<typeof useStartPhotos>
