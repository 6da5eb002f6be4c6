import { useQuery } from '@tanstack/vue-query'
import { computed, type ComputedRef, type MaybeRefOrGetter } from 'vue'

import { accountDeletionsApi } from './api'

/** The service decides whether people can delete their accounts here. */
export const useAccountDeletionAvailability = (isWanted: MaybeRefOrGetter<boolean> = true) =>
  useQuery({
    queryKey: ['account-deletion', 'availability'],
    queryFn: accountDeletionsApi.availability,
    enabled: isWanted,
    staleTime: Infinity, // asked again, a failure would close the dialog under somebody's hands
  })

/** An answer that could not be refreshed promises nothing. */
export function useCanDeleteAccount(isWanted?: MaybeRefOrGetter<boolean>): ComputedRef<boolean> {
  const { data, isError } = useAccountDeletionAvailability(isWanted)
  return computed(() => data.value?.enabled === true && !isError.value)
}
