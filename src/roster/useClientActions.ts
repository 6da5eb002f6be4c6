import { useRouter } from 'vue-router'

import { useChangeClientStatus } from '@/clients/queries'
import { useClientDeletion } from '@/clients/useClientDeletion'
import { useClientWork } from '@/clients/useClientWork'
import type { ClientStatusChange } from '@/domain/client'

/** What a trainer does with a client of the list: only a deletion asks first. */
export function useClientActions() {
  const router = useRouter()
  const work = useClientWork()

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
