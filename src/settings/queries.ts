import { useQuery } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

import { trainerProfileApi } from './api'

const listProfile = () => [queryKeys.trainer.profile()]

export const useTrainerProfile = () =>
  useQuery({
    queryKey: queryKeys.trainer.profile(),
    queryFn: trainerProfileApi.getTrainerProfile,
  })

export const useTrainerBranding = () =>
  useQuery({ queryKey: queryKeys.trainer.branding(), queryFn: trainerProfileApi.getBranding })

export const useTrainerEmailStatus = () =>
  useQuery({ queryKey: queryKeys.trainer.emailStatus(), queryFn: trainerProfileApi.getEmailStatus })

export const useConfigureTrainerProfile = () =>
  useWrite(trainerProfileApi.configureProfile, listProfile)

export const useUpdateTrainerAvatar = () => useWrite(trainerProfileApi.updateAvatar, listProfile)
export const useRemoveTrainerAvatar = () => useWrite(trainerProfileApi.removeAvatar, listProfile)

export const useUpdateTrainerBranding = () =>
  useWrite(
    trainerProfileApi.updateBranding,
    () => [queryKeys.trainer.branding()],
    'Не удалось сохранить',
  )

export const useChangePassword = () => useWrite(trainerProfileApi.changePassword)

export const useSendVerificationEmail = () =>
  useWrite(trainerProfileApi.sendVerificationEmail, () => [queryKeys.trainer.emailStatus()])
