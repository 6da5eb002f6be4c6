import { useQueries, useQuery } from '@tanstack/vue-query'
import { computed, type ComputedRef } from 'vue'

import { refreshSoon } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { useLastKnown } from '@/core/useLastKnown'
import type { Client } from '@/domain/client'

import { clientsApi } from './api'

const DAY = 24 * 60 * 60 * 1000

/** The client's data needed for recording a workout. Kept on the device, also for use offline. */
export type Athlete = Pick<Client, 'fullName' | 'timeZoneId' | 'isDemo'>

const toQuery = (clientId: string) => ({
  queryKey: queryKeys.athletes.detail(clientId),
  /** Takes no signal: a workout recorded on a page that was left may still need the client's time zone. */
  async queryFn(): Promise<Athlete | null> {
    const client = await clientsApi.getClient(clientId)
    if (!client) return client
    const { fullName, timeZoneId = null, isDemo } = client
    return { fullName, timeZoneId, isDemo }
  },
  refetchInterval: refreshSoon(false),
})

/** Undefined while loading, null if the client can't be read. */
export function useAthlete(clientId: string): ComputedRef<Athlete | null | undefined> {
  const query = useQuery(toQuery(clientId))
  const lastKnown = useLastKnown(query, queryKeys.athletes.detail(clientId))
  return computed(() => {
    if (query.data.value !== undefined) return query.data.value
    return lastKnown.value && lastKnown.value.data
  })
}

/** The known time zones of the clients. */
export function useTimeZones(getClientIds: () => readonly string[]) {
  const answers = useQueries({
    queries: computed(() => getClientIds().map((id) => ({ ...toQuery(id), staleTime: DAY }))),
    shallow: true,
  })
  type Zones = Map<string, string | null | undefined>
  const zones = computed((former?: Zones): Zones => {
    // All at once, since each change makes screens compute all clients anew.
    const areComing = answers.value.some(
      ({ isPending, fetchStatus }) => isPending && fetchStatus === 'fetching',
    )
    if (former && areComing) return former
    return new Map(getClientIds().map((id, index) => [id, answers.value[index]?.data?.timeZoneId]))
  })
  return (clientId: string): string | null | undefined => zones.value.get(clientId)
}
