import { useQuery } from '@tanstack/vue-query'
import { getCurrentScope, useId, watch } from 'vue'

import { refreshSoon, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type {
  TrainerBrandingUpdate,
  TrainerEmailStatus,
  TrainerProfileUpdate,
} from '@/domain/trainer'
import { useAuthStore } from '@/identity/authStore'

import { trainerProfileApi } from './api'
import { useStatusPolling } from './useStatusPolling'

/** The trimmed names for comparisons, as the service trims them too. */
export const writeNames = ({ firstName, lastName }: TrainerProfileUpdate): string =>
  JSON.stringify([firstName.trim(), lastName.trim()])

const listProfile = () => [queryKeys.trainer.profile()]

const PROFILE = {
  queryKey: queryKeys.trainer.profile(),
  queryFn: trainerProfileApi.getTrainerProfile,
}

export const useTrainerProfile = () => useQuery(PROFILE)

/** The signed-in trainer's profile; its names and photo are copied to the session. */
export function useOwnProfile() {
  const auth = useAuthStore()
  // Reload on focus: otherwise the form could overwrite names changed in another tab.
  const profile = useQuery({ ...PROFILE, refetchOnWindowFocus: 'always' })
  watch(
    profile.data,
    (record) => {
      if (!record) return
      auth.updateUserName(record.firstName, record.lastName)
      auth.updateAvatarUrl(record.avatarUrl)
    },
    { immediate: true },
  )
  return profile
}

export const useTrainerBranding = () =>
  useQuery({ queryKey: queryKeys.trainer.branding(), queryFn: trainerProfileApi.getBranding })

/** Never cached between visits: the form begins with what is stored. */
export const useEditedBranding = () =>
  useQuery({
    queryKey: [...queryKeys.trainer.branding(), useId()],
    queryFn: trainerProfileApi.getBranding,
    gcTime: 0,
    staleTime: 0, // also reload when the window gets the focus
  })

export const useTrainerEmailStatus = () =>
  useQuery({
    queryKey: queryKeys.trainer.emailStatus(),
    queryFn: trainerProfileApi.getEmailStatus,
    refetchInterval: refreshSoon(false),
  })

const { getTrainerProfile, configureProfile, removeAvatar, getBranding, updateBranding } =
  trainerProfileApi

export const useConfigureTrainerProfile = () =>
  useWrite({
    write: configureProfile,
    wasDone: async (names) => writeNames(await getTrainerProfile()) === writeNames(names),
    listStale: listProfile,
    failure: 'Не удалось обновить профиль',
  })

export const useRemoveTrainerAvatar = () =>
  useWrite({
    write: removeAvatar,
    wasDone: async () => !(await getTrainerProfile()).avatarUrl,
    listStale: listProfile,
    failure: 'Не удалось удалить аватар',
  })

/** Compares files by key, since their URLs change with every answer. */
const writeBranding = (branding: TrainerBrandingUpdate): string => {
  const { logoKey, primaryColor, welcomeMessage, photoGuide } = branding
  const { instructions, referenceImages, videoKey } = photoGuide ?? {}
  const imageKeys = referenceImages?.map(({ key }) => key)
  return JSON.stringify([logoKey, primaryColor, welcomeMessage, instructions, imageKeys, videoKey])
}

export const useUpdateTrainerBranding = () =>
  useWrite({
    write: updateBranding,
    wasDone: async (branding) => writeBranding(await getBranding()) === writeBranding(branding),
    listStale: () => [queryKeys.trainer.branding()],
    failure: 'Не удалось сохранить',
  })

/** Shows no error toast, since the dialog shows the error. */
export const useChangePassword = () =>
  useWrite({ write: trainerProfileApi.changePassword, ifLost: 'staysUnknown', failure: null })

export function useSendVerificationEmail() {
  const screen = getCurrentScope()
  const { start } = useStatusPolling<TrainerEmailStatus>({
    statusKey: queryKeys.trainer.emailStatus(),
    isDone: ({ isVerified }) => isVerified,
  })
  return useWrite({
    write: trainerProfileApi.sendVerificationEmail,
    ifLost: 'staysUnknown',
    whenDone: () => screen?.active && start(),
    listStale: () => [queryKeys.trainer.emailStatus()],
    failure: 'Не удалось отправить письмо',
  })
}
