import { useQuery } from '@tanstack/vue-query'
import { computed, type ComputedRef, type MaybeRefOrGetter } from 'vue'

import { apiClient, readJson } from '@/core/http'

export interface AccountDeletionAvailability {
  enabled: boolean
  completesWithinHours: number
}

const getAvailability = (): Promise<AccountDeletionAvailability> =>
  readJson(apiClient.get('account-deletions/availability', { retry: 0, cache: 'no-store' }))

/** The service decides whether people can delete their accounts here. */
export const useAccountDeletionAvailability = (isWanted: MaybeRefOrGetter<boolean> = true) =>
  useQuery({
    queryKey: ['account-deletion', 'availability'],
    queryFn: getAvailability,
    enabled: isWanted,
  })

/** An answer that could not be refreshed promises nothing. */
export function useCanDeleteAccount(isWanted?: MaybeRefOrGetter<boolean>): ComputedRef<boolean> {
  const { data, isError } = useAccountDeletionAvailability(isWanted)
  return computed(() => data.value?.enabled === true && !isError.value)
}
