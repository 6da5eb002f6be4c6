import { queryKeys } from '@/core/queryKeys'
import { requestTrainerGrant } from '@/core/uploads'
import { POSE_PHOTO_FAULTS, preparePhoto } from '@/media/preparePhoto'
import { trainerProfileApi } from '@/settings/api'
import { usePhotoChange } from '@/settings/photoChange'

export const useChangeAvatar = () =>
  usePhotoChange({
    profileKey: queryKeys.trainer.profile(),
    readProfile: trainerProfileApi.getTrainerProfile,
    prepare: (file) => preparePhoto(file, POSE_PHOTO_FAULTS),
    requestGrant: (file) => requestTrainerGrant({ ...file, category: 'avatar' }),
    save: trainerProfileApi.updateAvatar,
    success: 'Аватар обновлён',
    failure: 'Не удалось загрузить аватар',
  })
