import { useIsMutating, useMutation, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { computed } from 'vue'

import { sendSurely } from '@/core/lostAnswers'
import { invalidate } from '@/core/queryHooks'
import type { UploadGrant, UploadGrantRequest } from '@/core/uploads'
import { uploadImage } from '@/media/images'
import { POSE_PHOTO_FAULTS, preparePhoto } from '@/media/preparePhoto'
import { useCameraCapture } from '@/media/useCameraCapture'
import { toast } from '@/ui/toast'

/** Whose photo it is, and what is said about it. */
export interface PhotoScope {
  /** Of the profile that shows it. */
  profileKey: QueryKey
  readProfile: () => Promise<{ avatarUrl: string | null }>
  requestGrant: (file: UploadGrantRequest) => Promise<UploadGrant>
  save: (key: string) => Promise<void>
  success: string
  failure: string
}

/** Goes on when its page is left, and is still under way for whoever comes back. */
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
    // Also after a failure: the work may be done later than the profile was read.
    onSettled: () => invalidate(queryClient, [profileKey]),
    meta: { failure },
  })

  async function changePhoto(): Promise<void> {
    const file = isChanging.value ? null : await capture()
    if (file) replace(file)
  }

  return { changePhoto, isChanging }
}
