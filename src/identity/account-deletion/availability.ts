import { useQuery } from '@tanstack/vue-query'
import { computed, type ComputedRef, type MaybeRefOrGetter } from 'vue'

import { refreshSoon } from '@/core/queryHooks'

import { accountDeletionsApi } from './api'

export const useAccountDeletionAvailability = (isWanted: MaybeRefOrGetter<boolean> = true) =>
  useQuery({
    queryKey: ['account-deletion', 'availability'],
    queryFn: accountDeletionsApi.availability,
    enabled: isWanted,
    staleTime: Infinity, // never refreshed: a failure would close an open dialog
    refetchInterval: refreshSoon(false),
  })

/** False after a failed refresh, too: the stored answer may be outdated. */
export function useCanDeleteAccount(isWanted?: MaybeRefOrGetter<boolean>): ComputedRef<boolean> {
  const { data, isError } = useAccountDeletionAvailability(isWanted)
  return computed(() => data.value?.enabled === true && !isError.value)
}
