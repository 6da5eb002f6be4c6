import { computed } from 'vue'

import { useClient } from '@/clients/queries'
import { queryKeys } from '@/core/queryKeys'
import { useLastKnown } from '@/core/useLastKnown'

/** The client who trains; undefined until it is known who that is, null when that can't be had. */
export function useAthlete(clientId: string) {
  const query = useClient(clientId)
  const lastKnown = useLastKnown(query, queryKeys.clients.detail(clientId))
  return computed(() => {
    if (query.data.value !== undefined) return query.data.value
    return lastKnown.value && lastKnown.value.data
  })
}
