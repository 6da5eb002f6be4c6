import { wouldLoseInput } from '@/core/inputAtRisk'
import { useConfirmDialog } from '@/ui/confirm'

import { useAuthStore } from './authStore'

/** For the buttons: what would be lost with the session is stored first, or asked about. */
export function useSignOut(): () => Promise<void> {
  const auth = useAuthStore()
  const { confirm } = useConfirmDialog()
  let isLeaving = false

  async function leave(): Promise<void> {
    const isWanted =
      !(await wouldLoseInput()) ||
      (await confirm({
        title: 'Выйти без сохранения?',
        description: 'То, что вы ввели, не сохранится.',
        confirmText: 'Выйти',
        cancelText: 'Вернуться',
        variant: 'destructive',
      }))
    if (isWanted) await auth.logout()
  }

  return async () => {
    if (isLeaving) return // storing takes its time, and the button is still there
    isLeaving = true
    await leave().finally(() => (isLeaving = false))
  }
}
