/*
 * Fills the query cache with clients the trainer is likely to open. The first clients of a page
 * enter a queue after a delay, and `warmClient` puts one at its front. `startNext` takes clients
 * from the queue while places are free, and each finished `fetchCard` calls it again. Nothing
 * starts without a connection; the watcher resumes the queue when the status changes.
 */
import type { QueryKey } from '@tanstack/vue-query'
import { useTimeout } from '@vueuse/core'
import { onScopeDispose, toValue, watch, type MaybeRefOrGetter } from 'vue'

import { clientsApi } from '@/clients/api'
import { useConnectivity } from '@/core/connectivity'
import { queryKeys } from '@/core/queryKeys'
import { useFetchAhead } from '@/core/useFetchAhead'
import type { ClientListItem } from '@/domain/client'
import { findCurrentProgram } from '@/domain/program'
import { programsApi } from '@/programs/api'

/** Milliseconds before prefetching starts, so that the page's own requests come first. */
const START_DELAY = 1500
/**
 * Clients of each page that are queued without being pointed at.
 */
const FETCHED_UNASKED = 6
const AT_ONCE = 2
/**
 * Five minutes in milliseconds, during which fetched data counts as fresh.
 */
const FRESH_FOR = 5 * 60_000

const toQuery = <Data>(
  id: string,
  toKey: (id: string) => QueryKey,
  read: (id: string, signal: AbortSignal) => Promise<Data>,
) => ({
  queryKey: toKey(id),
  queryFn: ({ signal }: { signal: AbortSignal }) => read(id, signal),
  staleTime: FRESH_FOR,
})

/** Prefetches the cards and programs of the listed clients. */
export function useClientWarmer(clients: MaybeRefOrGetter<readonly ClientListItem[]>) {
  const { status } = useConnectivity()
  const fetchAhead = useFetchAhead()
  const isStarted = useTimeout(START_DELAY)

  // Clients whose parts have all loaded; they are not queued again while this scope lives.
  const fetchedIds = new Set<string>()
  const runningIds = new Set<string>()
  let queue: ClientListItem[] = []

  // Needs two requests in a row, as the current program's id is known only from the list.
  async function fetchProgram(clientId: string): Promise<void> {
    const programs = await fetchAhead(
      toQuery(clientId, queryKeys.programs.assigned, programsApi.getForClient),
    )
    const current = findCurrentProgram(programs)
    if (current) {
      await fetchAhead(toQuery(current.id, queryKeys.programs.assignedDetail, programsApi.getById))
    }
  }

  async function fetchCard({ id, activeProgramStatus }: ClientListItem): Promise<void> {
    runningIds.add(id)
    // Waits for both parts even if one fails, so the place is freed once and nothing is thrown.
    // Without a program status the second part is a plain value, which counts as fulfilled.
    const parts = await Promise.allSettled([
      fetchAhead(toQuery(id, queryKeys.clients.detail, clientsApi.getClient)),
      activeProgramStatus && fetchProgram(id),
    ])
    runningIds.delete(id)
    // After a failure the client stays unrecorded and can be queued again.
    if (parts.every((part) => part.status === 'fulfilled')) fetchedIds.add(id)
    startNext()
  }

  function startNext(): void {
    while (status.value === 'online' && runningIds.size < AT_ONCE) {
      const client = queue.shift()
      if (!client) return
      void fetchCard(client)
    }
  }

  // Keeps a client from being queued twice or fetched while already on the way.
  function isWanted({ id }: ClientListItem): boolean {
    const isUnderway = runningIds.has(id) || queue.some((client) => client.id === id)
    return status.value === 'online' && !fetchedIds.has(id) && !isUnderway
  }

  watch([() => toValue(clients), status, isStarted], ([shown]) => {
    // Until the delay has passed only `warmClient` adds to the queue.
    if (isStarted.value) queue.push(...shown.slice(0, FETCHED_UNASKED).filter(isWanted))
    startNext()
  })
  // Fetches still running would otherwise start the next clients after the list is gone.
  onScopeDispose(() => (queue = []))

  /** Prefetches a client at once, before the queue: the trainer is hovering over them. */
  return function warmClient(client: ClientListItem): void {
    if (isWanted(client)) queue.unshift(client)
    startNext()
  }
}
