/*
 * Supplies the trainer's side of the shared photo change: the profile concerned, the upload grant,
 * the saving call and the messages.
 */
import { queryKeys } from '@/core/queryKeys'
import { requestTrainerGrant } from '@/core/uploads'
import { trainerProfileApi } from '@/settings/api'
import { usePhotoChange } from '@/settings/photoChange'

export const useChangeAvatar = () =>
  usePhotoChange({
    profileKey: queryKeys.trainer.profile(),
    readProfile: trainerProfileApi.getTrainerProfile,
    // Spread first, so the category set here wins.
    requestGrant: (file) => requestTrainerGrant({ ...file, category: 'avatar' }),
    save: trainerProfileApi.updateAvatar,
    success: 'Аватар обновлён',
    failure: 'Не удалось загрузить аватар',
  })
