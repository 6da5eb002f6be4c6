import { ExplainedError } from '@/core/errors'
import { sendSurely } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { findImageFault } from '@/media/images'

import { usePhotoChange } from '../photoChange'
import { deleteMyAvatar, getMyProfile, requestMyUploadGrant, setMyAvatar } from './api'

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
    readProfile: getMyProfile,
    prepare: refuseFaults,
    requestGrant: requestMyUploadGrant,
    save: setMyAvatar,
    success: 'Фото обновлено',
    failure: 'Не удалось загрузить фото',
  })

export const useRemovePhoto = () =>
  useWrite(
    () => sendSurely(deleteMyAvatar, getMyProfile, ({ avatarUrl }) => !avatarUrl),
    () => [queryKeys.my.profile()],
    'Не удалось удалить фото',
  )
