import { useIsMutating, type QueryKey } from '@tanstack/vue-query'
import { computed } from 'vue'

import { sendSurely } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import type { UploadGrant, UploadGrantRequest } from '@/core/uploads'
import { uploadImage } from '@/media/images'
import { POSE_PHOTO_FAULTS, preparePhoto } from '@/media/preparePhoto'
import { useCameraCapture } from '@/media/useCameraCapture'
import { toast } from '@/ui/toast'

/** The requests and texts for changing the photo of a trainer or a client. */
export interface PhotoScope {
  /** The query key of the profile that contains the photo. */
  profileKey: QueryKey
  readProfile: () => Promise<{ avatarUrl: string | null }>
  requestGrant: (file: UploadGrantRequest) => Promise<UploadGrant>
  save: (key: string) => Promise<void>
  success: string
  failure: string
}

/**
 * Changes a profile photo. The upload continues when the page is left, and `isChanging` is true on return.
 */
export function usePhotoChange(scope: PhotoScope) {
  const { profileKey, readProfile, requestGrant, save, success, failure } = scope
  const { capture } = useCameraCapture()
  const mutationKey = [...profileKey, 'photo']
  const running = useIsMutating({ mutationKey })
  const isChanging = computed(() => running.value > 0)

  const { mutate: replace } = useWrite({
    mutationKey,
    async write(file: File) {
      const photo = await preparePhoto(file, POSE_PHOTO_FAULTS)
      const key = await uploadImage(photo, { requestGrant })
      await sendSurely(
        () => save(key),
        async () => (await readProfile()).avatarUrl?.includes(key) === true,
      )
    },
    ifLost: 'looksItself',
    whenDone: () => toast.success(success),
    listStale: () => [profileKey],
    failure,
  })

  async function changePhoto(): Promise<void> {
    const file = isChanging.value ? null : await capture()
    if (file) replace(file)
  }

  return { changePhoto, isChanging }
}
