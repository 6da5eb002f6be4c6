/*
 * Keeps the chosen exercises in a map by id, sends them as one bulk clone and reports the outcome
 * in toasts. Whole exercises are stored, so the selection doesn't depend on the list currently
 * displayed.
 */
import { computed, shallowRef } from 'vue'

import { formatPluralCount } from '@/core/format'
import { countExercises, type SystemExercise } from '@/domain/exercise'
import { toast } from '@/ui/toast'

import { useCloneSystemExercises, type BulkCloneOutcome } from '../queries'

/**
 * The counts are reported independently: 3 added, 1 failed and 2 lost give three toasts.
 */
function report({ addedCount, failedCount, lostCount }: BulkCloneOutcome): void {
  if (addedCount > 0) {
    toast.success(
      formatPluralCount(
        addedCount,
        'упражнение добавлено',
        'упражнения добавлены',
        'упражнений добавлено',
      ),
    )
  }
  if (failedCount > 0) toast.error(`Не удалось добавить ${countExercises(failedCount)}`)
  if (lostCount > 0) {
    toast.error(
      `Ответ сервера потерялся. Возможно, добавлено ещё ${countExercises(lostCount)}: проверьте библиотеку.`,
    )
  }
}

/** The selected base exercises, which can be added to the trainer's library together. */
export function useSelection() {
  // A `shallowRef` notices only a new value, so each change must assign a new map; `set` or
  // `delete` on this one would leave `count` stale.
  const selected = shallowRef<ReadonlyMap<string, SystemExercise>>(new Map())
  const { mutateAsync, isPending } = useCloneSystemExercises()

  const clear = (): void => void (selected.value = new Map())

  function remove(id: string): void {
    selected.value = new Map([...selected.value].filter(([other]) => other !== id))
  }

  function toggle(exercise: SystemExercise): void {
    if (selected.value.has(exercise.id)) remove(exercise.id)
    else selected.value = new Map([...selected.value, [exercise.id, exercise]])
  }

  async function addToLibrary(): Promise<void> {
    try {
      report(await mutateAsync([...selected.value.values()]))
    } catch {
      // its error is shown already
    }
    // Runs after a failure too, so exercises that weren't added must be selected again.
    clear()
  }

  return {
    selected,
    count: computed(() => selected.value.size),
    isPending,
    toggle,
    remove,
    clear,
    addToLibrary,
  }
}
