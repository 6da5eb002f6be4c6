import { useRouter } from 'vue-router'

import { useChangeClientStatus } from './queries'
import { useClientDeletion } from './useClientDeletion'

/** What a trainer does with a client of the list: only a deletion asks first. */
export function useClientActions() {
  const router = useRouter()
  const { mutate: pause } = useChangeClientStatus('pause')
  const { mutate: resume } = useChangeClientStatus('resume')
  const { mutate: archive } = useChangeClientStatus('archive')
  const { mutate: restore } = useChangeClientStatus('restore')

  return {
    open: (id: string) => void router.push({ name: 'client-overview', params: { clientId: id } }),
    pause: (id: string) => pause(id),
    resume: (id: string) => resume(id),
    archive: (id: string) => archive(id),
    restore: (id: string) => restore(id),
    delete: useClientDeletion(),
  }
}

export type ClientActions = ReturnType<typeof useClientActions>
