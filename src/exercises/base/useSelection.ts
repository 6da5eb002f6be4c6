import { computed, ref } from 'vue'

import { formatPluralCount } from '@/core/format'
import { toast } from '@/ui/toast'

import { useCloneSystemExercises, type BulkCloneOutcome } from '../queries'

function report({ addedCount, failedCount }: BulkCloneOutcome): void {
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
  if (failedCount > 0) {
    const exercises = formatPluralCount(failedCount, 'упражнение', 'упражнения', 'упражнений')
    toast.error(`Не удалось добавить ${exercises}`)
  }
}

/** The selected base exercises, which can be added to the trainer's library together. */
export function useSelection() {
  const ids = ref<ReadonlySet<string>>(new Set())
  const { mutate, isPending } = useCloneSystemExercises()

  const clear = (): void => void (ids.value = new Set())

  function remove(id: string): void {
    ids.value = new Set([...ids.value].filter((other) => other !== id))
  }

  function toggle(id: string): void {
    if (ids.value.has(id)) remove(id)
    else ids.value = new Set([...ids.value, id])
  }

  function addToLibrary(): void {
    mutate([...ids.value], { onSuccess: report, onSettled: clear })
  }

  return {
    ids,
    count: computed(() => ids.value.size),
    isPending,
    toggle,
    remove,
    clear,
    addToLibrary,
  }
}
