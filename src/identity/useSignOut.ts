import { wouldLoseInput } from '@/core/inputAtRisk'
import { useConfirmDialog } from '@/ui/confirm'

import { useAuthStore } from './authStore'

/** Stores unsaved input first. Asks for a confirmation if some of it would be lost. */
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
    if (isLeaving) return // ignores further presses while input is being stored
    isLeaving = true
    await leave().finally(() => (isLeaving = false))
  }
}
