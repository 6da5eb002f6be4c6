import { useQueryClient } from '@tanstack/vue-query'
import { reactive, readonly } from 'vue'
import { useRouter } from 'vue-router'

import { queryKeys } from '@/core/queryKeys'

import { useChangeClientStatus } from './queries'
import { useClientDeletion } from './useClientDeletion'

/** What a trainer does with a client of the list: only a deletion asks first. */
export function useClientActions() {
  const router = useRouter()
  const queryClient = useQueryClient()
  const { mutateAsync: pause } = useChangeClientStatus('pause')
  const { mutateAsync: resume } = useChangeClientStatus('resume')
  const { mutateAsync: archive } = useChangeClientStatus('archive')
  const { mutateAsync: restore } = useChangeClientStatus('restore')
  const deleteClient = useClientDeletion()

  const busyIds = reactive(new Set<string>())

  /** The client is busy until the list shows what has become of them. */
  async function follow<Result>(id: string, work: Promise<Result>): Promise<Result | undefined> {
    busyIds.add(id)
    try {
      return await work
    } catch {
      return undefined // the write has shown its toast
    } finally {
      // Joins what the write has set off.
      const lists = { queryKey: queryKeys.clients.all(), fetchStatus: 'fetching' } as const
      await queryClient.refetchQueries(lists, { cancelRefetch: false })
      busyIds.delete(id)
    }
  }

  return {
    busyIds: readonly(busyIds),
    open: (id: string) => void router.push({ name: 'client-overview', params: { clientId: id } }),
    pause: (id: string) => follow(id, pause(id)),
    resume: (id: string) => follow(id, resume(id)),
    archive: (id: string) => follow(id, archive(id)),
    restore: (id: string) => follow(id, restore(id)),
    delete: (client: Parameters<typeof deleteClient>[0]) => follow(client.id, deleteClient(client)),
  }
}

export type ClientActions = ReturnType<typeof useClientActions>
