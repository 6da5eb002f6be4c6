import { useMutation, useQuery, useQueryClient } from '@tanstack/vue-query'

import { showApiErrorToast } from '@/core/errorToast'
import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

import { deleteMyAvatar, getMyProfile, setMyAvatar } from './api'

const FIVE_MINUTES = 300_000

export const useMyProfile = () =>
  useQuery({
    queryKey: queryKeys.my.profile(),
    queryFn: getMyProfile,
    staleTime: FIVE_MINUTES,
  })

export function useUpdateMyAvatar() {
  const queryClient = useQueryClient()
  return useMutation({
    mutationFn: setMyAvatar,
    onSuccess: () => invalidate(queryClient, [queryKeys.my.profile()]),
    onError: () => undefined, // one message for the whole way of a photo
  })
}

export function useDeleteMyAvatar() {
  const queryClient = useQueryClient()
  return useMutation({
    mutationFn: deleteMyAvatar,
    onSuccess: () => invalidate(queryClient, [queryKeys.my.profile()]),
    onError: (error) => showApiErrorToast(error, 'Не удалось удалить фото'),
  })
}
