/*
 * Takes a photo, uploads it and saves its key in the profile, strictly in this order. The identity
 * captured at the start is asserted again after each wait, so a change of account in between ends
 * the sequence. All failures arrive in one catch.
 */
import { computed } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { isUploadCancelledError } from '@/core/uploads'
import { assertRequestIdentity, captureRequestIdentity } from '@/identity/requestIdentity'
import { useCameraCapture } from '@/media/useCameraCapture'
import { toast } from '@/ui/toast'

import { useDeleteMyAvatar, useUpdateMyAvatar } from './queries'
import { useClientAvatarUpload } from './useClientAvatarUpload'

/** The client's own photo: changed in several steps, all of them for the same identity. */
export function useProfilePhoto() {
  const { capture } = useCameraCapture()
  const { uploadFile, isUploading } = useClientAvatarUpload()
  const { mutateAsync: update, isPending: isUpdating } = useUpdateMyAvatar()
  const { mutate: remove, isPending: isRemoving } = useDeleteMyAvatar()
  const isChanging = computed(() => isUploading.value || isUpdating.value)

  async function changePhoto(): Promise<void> {
    if (isChanging.value) return
    try {
      // Captured before the camera opens, since the account may change while it is open.
      const identity = captureRequestIdentity()
      const file = await capture({ source: 'prompt', quality: 92 })
      // Without a file there is nothing to report.
      if (!file) return
      assertRequestIdentity(identity)
      const { key } = await uploadFile(file, identity)
      // Otherwise the key could be saved to another account's profile.
      assertRequestIdentity(identity)
      await update(key)
      assertRequestIdentity(identity)
      toast.success('Фото обновлено')
    } catch (error) {
      // A cancelled upload stays silent.
      if (!isUploadCancelledError(error)) showApiErrorToast(error, 'Не удалось загрузить фото')
    }
  }

  const removePhoto = (): void =>
    remove(undefined, { onSuccess: () => toast.success('Фото удалено') })

  return { isChanging, isRemoving, changePhoto, removePhoto }
}
