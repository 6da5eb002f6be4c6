/*
 * Carries a status change from the button to the toast: a question if the change has one, then the
 * request, then the message of success. Each change has its own mutation, and their pending flags
 * are joined into one that holds back further changes.
 */
import { computed } from 'vue'

import type { ClientStatusChange } from '@/domain/client'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import { useChangeClientStatus } from '../queries'

interface Texts {
  success: string
  /** Else the toast tells what the answer's status means. */
  failure?: string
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

function useChange(change: ClientStatusChange) {
  const { question, success, failure } = TEXTS[change]
  const { confirm } = useConfirmDialog()
  const { mutateAsync, isPending } = useChangeClientStatus(change, failure)

  // Resolves after a refusal or a failure too, so a caller can't tell from it whether the status
  // has changed.
  async function run(clientId: string): Promise<void> {
    if (question && !(await confirm(question))) return
    await mutateAsync(clientId).then(
      () => toast.success(success),
      () => undefined, // the mutation has shown its toast
    )
  }
  return { run, isPending }
}

/** Changes a client's status from their card, one step at a time. */
export function useStatusChange() {
  // All five are set up in advance, since composables belong in a component's setup and not in a
  // click handler.
  const changes = {
    activate: useChange('activate'),
    pause: useChange('pause'),
    resume: useChange('resume'),
    restore: useChange('restore'),
    archive: useChange('archive'),
  }
  const isChanging = computed(() => Object.values(changes).some(({ isPending }) => isPending.value))

  async function changeStatus(clientId: string, change: ClientStatusChange): Promise<void> {
    // A call during a running change is dropped, not queued.
    if (!isChanging.value) await changes[change].run(clientId)
  }
  return { changeStatus, isChanging }
}
