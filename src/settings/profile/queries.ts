/*
 * Caches the client's profile for five minutes under the key that photo changes mark as stale.
 */
import { useQuery } from '@tanstack/vue-query'

import { queryKeys } from '@/core/queryKeys'

import { getMyProfile } from './api'

const FIVE_MINUTES = 300_000

export const useMyProfile = () =>
  useQuery({
    queryKey: queryKeys.my.profile(),
    queryFn: getMyProfile,
    staleTime: FIVE_MINUTES,
  })
