import { sendSurely } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

import { usePhotoChange } from '../photoChange'
import { deleteMyAvatar, getMyProfile, requestMyUploadGrant, setMyAvatar } from './api'

export const useChangePhoto = () =>
  usePhotoChange({
    profileKey: queryKeys.my.profile(),
    readProfile: getMyProfile,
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
