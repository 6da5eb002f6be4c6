/*
 * Binds the client's requests, texts and profile key to the shared steps for changing a photo, and
 * removes the photo with a write of its own.
 */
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
  useWrite({
    write: deleteMyAvatar,
    // A lost answer counts as success if the profile read afterwards has no photo URL.
    wasDone: async () => !(await getMyProfile()).avatarUrl,
    listStale: () => [queryKeys.my.profile()],
    failure: 'Не удалось удалить фото',
  })
