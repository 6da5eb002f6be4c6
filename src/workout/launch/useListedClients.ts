/*
 * Asks for one page of up to 100 clients while online, keeps those whose ids the caller names, and
 * answers both lookups from the resulting map. The ids are read inside the query options and are
 * part of the key, so other ids make another query. Until an answer arrives there is no picture,
 * and nobody counts as demo.
 */
import { useQuery } from '@tanstack/vue-query'

import { clientsApi } from '@/clients/api'
import { useConnectivity } from '@/core/connectivity'
import { queryKeys } from '@/core/queryKeys'

const MINUTE = 60_000

/** Tells clients' pictures, and who of them is the demo client. The page doesn't wait for either. */
export function useListedClients(clientIds: () => readonly string[]) {
  const { status } = useConnectivity()
  const { data } = useQuery(() => {
    const ids = new Set(clientIds())
    return {
      queryKey: queryKeys.workoutLaunchAvatars.data([...ids]),
      async queryFn({ signal }) {
        const { items } = await clientsApi.getClients({ page: 1, pageSize: 100 }, signal)
        const known = items.filter(({ id }) => ids.has(id))
        return new Map(known.map((client) => [client.id, client]))
      },
      enabled: status.value === 'online' && ids.size > 0,
      staleTime: 5 * MINUTE,
      gcTime: 10 * MINUTE,
      refetchInterval: false as const,
      refetchOnWindowFocus: false,
    }
  })
  return {
    // Offline, the picture is withheld even if the client is cached, while the demo flag below
    // still comes from the cache.
    avatarOf: (clientId: string) =>
      status.value === 'online' ? data.value?.get(clientId)?.avatarUrl : undefined,
    isListedAsDemo: (clientId: string) => data.value?.get(clientId)?.isDemo === true,
  }
}
