/*
 * Collects what a row's menu can do with a client, with one `work` object following all of it so
 * that rows can tell what is running.
 */
import { useRouter } from 'vue-router'

import { useChangeClientStatus } from '@/clients/queries'
import { useClientDeletion } from '@/clients/useClientDeletion'
import { useClientWork } from '@/clients/useClientWork'
import type { ClientStatusChange } from '@/domain/client'

/** The actions on a client in the list. Only deletion asks for confirmation. */
export function useClientActions() {
  const router = useRouter()
  const work = useClientWork()

  // Creates its mutation during setup, once for each kind of change; the returned function can
  // then be called for any client.
  function useChange(change: ClientStatusChange) {
    const { mutateAsync } = useChangeClientStatus(change)
    return (id: string) => work.follow(id, change, mutateAsync(id))
  }

  return {
    running: work.running,
    open: (id: string) => void router.push({ name: 'client-overview', params: { clientId: id } }),
    pause: useChange('pause'),
    resume: useChange('resume'),
    archive: useChange('archive'),
    restore: useChange('restore'),
    delete: useClientDeletion(work),
  }
}

export type ClientActions = ReturnType<typeof useClientActions>
