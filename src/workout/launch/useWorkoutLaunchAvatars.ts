/*
 * Fetches one page of up to 100 clients while online and reduces it to an object from client id to
 * picture, for the ids that the caller names. The returned function reads that object on each
 * call, so it gives undefined before the first answer and for a client outside that page.
 */
import { useQuery } from '@tanstack/vue-query'

import { clientsApi } from '@/clients/api'
import { useConnectivity } from '@/core/connectivity'
import { queryKeys } from '@/core/queryKeys'

const MINUTE = 60_000

/** Returns a client's picture by id. Pictures are optional, so the page doesn't wait for them. */
export function useWorkoutLaunchAvatars(clientIds: () => readonly string[]) {
  const { status } = useConnectivity()
  const { data } = useQuery(() => {
    const ids = new Set(clientIds())
    return {
      queryKey: queryKeys.workoutLaunchAvatars.data([...ids]),
      async queryFn({ signal }) {
        const { items } = await clientsApi.getClients({ page: 1, pageSize: 100 }, signal)
        const known = items.filter(({ id }) => ids.has(id))
        return Object.fromEntries(known.map(({ id, avatarUrl }) => [id, avatarUrl]))
      },
      enabled: status.value === 'online' && ids.size > 0,
      staleTime: 5 * MINUTE,
      gcTime: 10 * MINUTE,
      refetchInterval: false as const,
      refetchOnWindowFocus: false,
    }
  })
  // Going offline hides even the pictures that are already in the cache.
  return (clientId: string) => (status.value === 'online' ? data.value?.[clientId] : undefined)
}
