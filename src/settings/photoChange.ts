import { useIsMutating, useMutation, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { computed } from 'vue'

import { sendSurely } from '@/core/lostAnswers'
import { invalidate } from '@/core/queryHooks'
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
  const queryClient = useQueryClient()
  const { capture } = useCameraCapture()
  const mutationKey = [...profileKey, 'photo']
  const running = useIsMutating({ mutationKey })
  const isChanging = computed(() => running.value > 0)

  const { mutate: replace } = useMutation({
    mutationKey,
    async mutationFn(file: File) {
      const photo = await preparePhoto(file, POSE_PHOTO_FAULTS)
      const key = await uploadImage(photo, { requestGrant })
      await sendSurely(
        () => save(key),
        readProfile,
        ({ avatarUrl }) => avatarUrl?.includes(key) === true,
      )
    },
    onSuccess: () => toast.success(success),
    // Also after a failure, since the service may finish the work after the profile was checked.
    onSettled: () => invalidate(queryClient, [profileKey]),
    meta: { failure },
  })

  async function changePhoto(): Promise<void> {
    const file = isChanging.value ? null : await capture()
    if (file) replace(file)
  }

  return { changePhoto, isChanging }
}
