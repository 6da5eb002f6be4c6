import { ApiError } from '@/core/errors'
import { useWrite } from '@/core/queryHooks'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import type { ShownResult } from '../dayResults'
import { adHocApi, isRetryableWorkoutError } from './api'
import type { StoredResults } from './useStoredResults'

/** Deletes the result of a client's pick from the library, so that another exercise can be chosen. */
export function useRemoval(stored: StoredResults, letGo: (entryId: string) => void) {
  const { confirm } = useConfirmDialog()

  async function isGone(id: string, failure: unknown): Promise<boolean> {
    const isMissing = failure instanceof ApiError && failure.isNotFound
    if (!isMissing && !isRetryableWorkoutError(failure)) return false
    const results = await stored.read().catch(() => null)
    return results !== null && !results.some((result) => result.id === id)
  }

  const removal = useWrite({
    write: async ({ id, exerciseEntryId }: ShownResult) => {
      try {
        await adHocApi.deleteMyWorkoutResult(id)
      } catch (error) {
        if (!(await isGone(id, error))) throw error
      }
      stored.remove(id)
      letGo(exerciseEntryId)
      stored.refresh()
      toast.success('Результат удалён. Можно выбрать другое упражнение.')
    },
    ifLost: 'looksItself',
    failure: 'Не удалось удалить результат',
  })

  return async (result: ShownResult): Promise<void> => {
    const isSure = await confirm({
      title: 'Удалить выполненную замену?',
      description:
        'Результат будет удалён. Чтобы выбрать другое упражнение, его нужно записать заново.',
      confirmText: 'Удалить результат',
      variant: 'destructive',
    })
    if (isSure && !removal.isPending.value) removal.mutate(result)
  }
}
