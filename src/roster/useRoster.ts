/*
 * Turns the typed text and the chosen status into one search object for the paged query, and
 * passes the ids of the loaded page on to the navigation between clients.
 */
import { computed, ref, watch } from 'vue'

import { useClientNavigation } from '@/clients/clientNavigation'
import { useClients } from '@/clients/queries'
import { usePagedQuery } from '@/core/usePagedQuery'
import type { ClientStatus } from '@/domain/client'
import { useDebouncedSearch } from '@/ui/useDebouncedSearch'

/** The search, filters and current page of the client list. */
export function useRoster() {
  const { searchQuery: text, debouncedQuery, clear: clearText } = useDebouncedSearch()
  const statusId = ref<ClientStatus>()
  // Blank text becomes `undefined`, so spaces alone don't count as a search.
  const searchTerm = computed(() => debouncedQuery.value.trim() || undefined)
  const search = computed(() => ({ searchTerm: searchTerm.value, statusId: statusId.value }))
  const list = usePagedQuery(useClients, search, 25)

  const { setClientIds } = useClientNavigation()
  // Runs at once because the page may already be cached; while nothing is loaded, the earlier ids
  // stay.
  watch(
    () => list.data,
    (page) => page && setClientIds(page.items.map(({ id }) => id)),
    { immediate: true },
  )

  const isNarrowed = computed(() => Boolean(searchTerm.value || statusId.value))

  return { text, clearText, statusId, list, isNarrowed }
}
