import { useQueries, useQuery } from '@tanstack/vue-query'
import { computed, type ComputedRef } from 'vue'

import { queryKeys } from '@/core/queryKeys'
import { useLastKnown } from '@/core/useLastKnown'
import type { Client } from '@/domain/client'

import { clientsApi } from './api'

const DAY = 24 * 60 * 60 * 1000

/** What recording a client's workout takes. It seldom changes, so the device keeps it. */
export type Athlete = Pick<Client, 'fullName' | 'timeZoneId' | 'isDemo'>

const toQuery = (clientId: string) => ({
  queryKey: queryKeys.athletes.detail(clientId),
  /** Nothing ends it with its page: what was recorded there may wait for the client's time zone. */
  async queryFn(): Promise<Athlete | null> {
    const client = await clientsApi.getClient(clientId)
    if (!client) return client
    const { fullName, timeZoneId, isDemo } = client
    return { fullName, timeZoneId, isDemo }
  },
})

/** Undefined until it is known who that is, null when that can't be had. */
export function useAthlete(clientId: string): ComputedRef<Athlete | null | undefined> {
  const query = useQuery(toQuery(clientId))
  const lastKnown = useLastKnown(query, queryKeys.athletes.detail(clientId))
  return computed(() => {
    if (query.data.value !== undefined) return query.data.value
    return lastKnown.value && lastKnown.value.data
  })
}

/** Tells where each of the clients lives, as far as that is known. */
export function useTimeZones(getClientIds: () => readonly string[]) {
  const answers = useQueries({
    queries: computed(() => getClientIds().map((id) => ({ ...toQuery(id), staleTime: DAY }))),
    shallow: true,
  })
  const zones = computed(
    () => new Map(getClientIds().map((id, index) => [id, answers.value[index]?.data?.timeZoneId])),
  )
  return (clientId: string): string | null | undefined => zones.value.get(clientId)
}
