import { computed } from 'vue'

import { useClients } from '@/clients/queries'

/** The whole roster in one answer, which all lists of programs share. */
export function useAllClients() {
  const clients = useClients({ page: 1, pageSize: 500 })
  const names = computed(
    () => clients.data.value && new Map(clients.data.value.items.map((c) => [c.id, c.fullName])),
  )
  return { clients, names }
}

export type AllClients = ReturnType<typeof useAllClients>['clients']
