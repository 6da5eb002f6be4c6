/*
 * Offers one function for each status change of a client. Each asks for confirmation if its texts
 * contain a question, sends the change, and hands the running request to `follow`, whose result
 * decides whether the success message appears.
 */
import { useChangeClientStatus } from '@/clients/queries'
import type { ClientWork } from '@/clients/useClientWork'
import type { ClientStatusChange } from '@/domain/client'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

interface Texts {
  success: string
  /** The error message; by default it depends on the response's status. */
  failure?: string
  /**
   * If present, nothing is sent until the user agrees.
   */
  question?: { title: string; description: string }
}

const TEXTS: Readonly<Record<ClientStatusChange, Texts>> = {
  activate: { success: 'Клиент активирован', failure: 'Не удалось активировать клиента' },
  pause: { success: 'Клиент поставлен на паузу' },
  resume: { success: 'Клиент возобновлён' },
  restore: {
    success: 'Клиент восстановлен из архива',
    failure: 'Не удалось восстановить клиента',
  },
  archive: {
    question: {
      title: 'Архивировать клиента?',
      description: 'Клиент будет перемещён в архив. Вы сможете восстановить его позже.',
    },
    success: 'Клиент архивирован',
  },
}

/** Changes a client's status from their card. */
export function useStatusChange({ follow }: ClientWork) {
  const { confirm } = useConfirmDialog()

  function useChange(change: ClientStatusChange) {
    const { question, success, failure } = TEXTS[change]
    // The mutation is set up when `useStatusChange` is called, not on a click, because composables
    // need the component's setup context.
    const { mutateAsync } = useChangeClientStatus(change, failure)
    return async (clientId: string): Promise<void> => {
      if (question && !(await confirm(question))) return
      // `follow` receives a request that has already started. A falsy result from it means no
      // success message.
      if (await follow(clientId, change, mutateAsync(clientId))) toast.success(success)
    }
  }

  return {
    activate: useChange('activate'),
    pause: useChange('pause'),
    resume: useChange('resume'),
    restore: useChange('restore'),
    archive: useChange('archive'),
  }
}
