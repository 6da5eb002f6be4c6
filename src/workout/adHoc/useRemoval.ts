/*
 * Asks for confirmation, has the service delete the recorded result, and after success takes it
 * out of the cached day list, passes its exercise entry to the caller's `letGo` and reloads the
 * day's queries.
 */
import { useWrite } from '@/core/queryHooks'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import type { ShownResult } from '../dayResults'
import { adHocApi } from './api'
import type { StoredResults } from './useStoredResults'

/** Deletes the result of a client's pick from the library, so that another exercise can be chosen. */
export function useRemoval(stored: StoredResults, letGo: (entryId: string) => void) {
  const { confirm } = useConfirmDialog()

  const removal = useWrite({
    write: ({ id }: ShownResult) => adHocApi.deleteMyWorkoutResult(id),
    ifLost: 'sendAgain',
    whenDone({ id, exerciseEntryId }) {
      stored.remove(id)
      letGo(exerciseEntryId)
      stored.refresh()
      toast.success('Результат удалён. Можно выбрать другое упражнение.')
    },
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
    // The pending check comes after the dialog, because another removal may have begun while it
    // was open; the second one is then dropped without a message.
    if (isSure && !removal.isPending.value) removal.mutate(result)
  }
}
