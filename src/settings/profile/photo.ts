import { ExplainedError } from '@/core/errors'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { findImageFault } from '@/media/images'

import { usePhotoChange } from '../photoChange'
import { deleteMyAvatar, requestMyUploadGrant, setMyAvatar } from './api'

const FAULTS = {
  wrongType: 'Поддерживаются только изображения JPEG, PNG и WebP',
  empty: 'Нельзя загрузить пустой файл',
  tooLarge: 'Файл слишком большой. Максимум 5 МБ.',
}

async function refuseFaults(file: File): Promise<File> {
  const fault = await findImageFault(file, FAULTS)
  if (fault) throw new ExplainedError(fault)
  return file
}

export const useChangePhoto = () =>
  usePhotoChange({
    profileKey: queryKeys.my.profile(),
    prepare: refuseFaults,
    requestGrant: requestMyUploadGrant,
    save: setMyAvatar,
    success: 'Фото обновлено',
    failure: 'Не удалось загрузить фото',
  })

export const useRemovePhoto = () =>
  useWrite(deleteMyAvatar, () => [queryKeys.my.profile()], 'Не удалось удалить фото')
