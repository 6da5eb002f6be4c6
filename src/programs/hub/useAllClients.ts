import { computed } from 'vue'

import { useClients } from '@/clients/queries'

/** All clients in a single answer, shared by the lists of programs. */
export function useAllClients() {
  const clients = useClients({ page: 1, pageSize: 500 })
  const names = computed(
    () => clients.data.value && new Map(clients.data.value.items.map((c) => [c.id, c.fullName])),
  )
  return { clients, names }
}

export type AllClients = ReturnType<typeof useAllClients>['clients']
