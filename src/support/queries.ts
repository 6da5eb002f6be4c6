import { useQuery } from '@tanstack/vue-query'
import { toValue } from 'vue'

import type { RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

import { safetyApi } from './api'

/** Either side may block at any time, so the answer is asked for again and again. */
export function useSafetyRelationship(clientId: RecordId) {
  return useQuery(() => {
    const id = toValue(clientId) ?? ''
    return {
      queryKey: queryKeys.safety.relationship(id),
      queryFn: ({ signal }) => safetyApi.get(id, signal),
      enabled: id !== '',
      staleTime: 0,
      refetchInterval: 30_000,
    }
  })
}
