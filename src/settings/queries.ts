import { useQuery } from '@tanstack/vue-query'
import { useId, watch } from 'vue'

import { sendSurely } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { TrainerBrandingUpdate, TrainerProfileUpdate } from '@/domain/trainer'
import { useAuthStore } from '@/identity/authStore'

import { trainerProfileApi } from './api'

/** The service stores names without the blanks around them. */
export const writeNames = ({ firstName, lastName }: TrainerProfileUpdate): string =>
  JSON.stringify([firstName.trim(), lastName.trim()])

const listProfile = () => [queryKeys.trainer.profile()]

const PROFILE = {
  queryKey: queryKeys.trainer.profile(),
  queryFn: trainerProfileApi.getTrainerProfile,
}

export const useTrainerProfile = () => useQuery(PROFILE)

/** The signed-in trainer's profile, whose names and picture the session takes over. */
export function useOwnProfile() {
  const auth = useAuthStore()
  // Names changed in another tab would else be saved over from here.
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

/** Read anew for each visit: a form that holds an answer from before a save would undo that. */
export const useEditedBranding = () =>
  useQuery({
    queryKey: [...queryKeys.trainer.branding(), useId()],
    queryFn: trainerProfileApi.getBranding,
    gcTime: 0,
    staleTime: 0, // also when somebody comes back from another tab
  })

export const useTrainerEmailStatus = () =>
  useQuery({ queryKey: queryKeys.trainer.emailStatus(), queryFn: trainerProfileApi.getEmailStatus })

const { getTrainerProfile, configureProfile, removeAvatar, getBranding, updateBranding } =
  trainerProfileApi

export const useConfigureTrainerProfile = () =>
  useWrite(
    (names: TrainerProfileUpdate) =>
      sendSurely(
        () => configureProfile(names),
        getTrainerProfile,
        (stored) => writeNames(stored) === writeNames(names),
      ),
    listProfile,
    'Не удалось обновить профиль',
  )

export const useRemoveTrainerAvatar = () =>
  useWrite(
    () => sendSurely(removeAvatar, getTrainerProfile, ({ avatarUrl }) => !avatarUrl),
    listProfile,
    'Не удалось удалить аватар',
  )

/** The addresses of the files change with every answer. */
const writeBranding = (branding: TrainerBrandingUpdate): string => {
  const { logoKey, primaryColor, welcomeMessage, photoGuide } = branding
  const { instructions, referenceImages, videoKey } = photoGuide ?? {}
  const imageKeys = referenceImages?.map(({ key }) => key)
  return JSON.stringify([logoKey, primaryColor, welcomeMessage, instructions, imageKeys, videoKey])
}

export const useUpdateTrainerBranding = () =>
  useWrite(
    (branding: TrainerBrandingUpdate) =>
      sendSurely(
        () => updateBranding(branding),
        getBranding,
        (stored) => writeBranding(stored) === writeBranding(branding),
      ),
    () => [queryKeys.trainer.branding()],
    'Не удалось сохранить',
  )

/** Its dialog says why it failed. */
export const useChangePassword = () => useWrite(trainerProfileApi.changePassword, () => [], null)

export const useSendVerificationEmail = () =>
  useWrite(
    trainerProfileApi.sendVerificationEmail,
    () => [queryKeys.trainer.emailStatus()],
    'Не удалось отправить письмо',
  )
