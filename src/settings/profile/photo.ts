import { useIsMutating, useMutation, useQueryClient } from '@tanstack/vue-query'
import { computed } from 'vue'

import { invalidate, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { findImageFault, uploadImage } from '@/media/images'
import { useCameraCapture } from '@/media/useCameraCapture'
import { toast } from '@/ui/toast'

import { deleteMyAvatar, requestMyUploadGrant, setMyAvatar } from './api'

const FAULTS = {
  wrongType: 'Поддерживаются только изображения JPEG, PNG и WebP',
  empty: 'Нельзя загрузить пустой файл',
  tooLarge: 'Файл слишком большой. Максимум 5 МБ.',
}

const PHOTO_CHANGE = ['my', 'photo']
const listStale = () => [queryKeys.my.profile()]

async function replacePhoto(file: File): Promise<void> {
  const key = await uploadImage(file, { requestGrant: requestMyUploadGrant })
  await setMyAvatar(key)
}

/** Goes on when its page is left, and is still under way for whoever comes back. */
export function useChangePhoto() {
  const queryClient = useQueryClient()
  const { capture } = useCameraCapture()
  const running = useIsMutating({ mutationKey: PHOTO_CHANGE })
  const isChanging = computed(() => running.value > 0)

  const { mutate: replace } = useMutation({
    mutationKey: PHOTO_CHANGE,
    mutationFn: replacePhoto,
    onSuccess() {
      invalidate(queryClient, listStale())
      toast.success('Фото обновлено')
    },
    meta: { failure: 'Не удалось загрузить фото' },
  })

  async function changePhoto(): Promise<void> {
    const file = isChanging.value ? null : await capture()
    if (!file) return
    const fault = await findImageFault(file, FAULTS)
    if (fault) toast.error(fault)
    else replace(file)
  }

  return { changePhoto, isChanging }
}

export const useRemovePhoto = () => useWrite(deleteMyAvatar, listStale, 'Не удалось удалить фото')
