import { useConfirmDialog } from '@/ui/confirm'

import { useAuthStore } from './authStore'

/** For the buttons: what the browser would ask about before it closes the page is lost here as well. */
export function useSignOut(): () => Promise<void> {
  const auth = useAuthStore()
  const { confirm } = useConfirmDialog()
  return async () => {
    const isSaved = window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
    const isWanted =
      isSaved ||
      (await confirm({
        title: 'Выйти без сохранения?',
        description: 'То, что вы ввели, не сохранится.',
        confirmText: 'Выйти',
        cancelText: 'Вернуться',
        variant: 'destructive',
      }))
    if (isWanted) await auth.logout()
  }
}
