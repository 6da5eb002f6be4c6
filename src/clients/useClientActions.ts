/*
 * Gathers what can be done with a client into one object for the list. Status changes and the
 * deletion report to the same `work`, so `running` shows them all together.
 */
import { useRouter } from 'vue-router'

import type { ClientStatusChange } from '@/domain/client'

import { useChangeClientStatus } from './queries'
import { useClientDeletion } from './useClientDeletion'
import { useClientWork } from './useClientWork'

/** What a trainer does with a client of the list: only a deletion asks first. */
export function useClientActions() {
  const router = useRouter()
  const work = useClientWork()

  // Calls the hook once while the component is set up; the returned function can then run at any
  // time, with `follow` turning the outcome into true or false.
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
