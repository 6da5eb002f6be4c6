import { onScopeDispose, reactive } from 'vue'

import { formatPluralCount } from '@/core/format'
import type { Exercise } from '@/domain/exercise'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import { exercisesApi, type ExerciseUsage } from '../api'
import { useDeleteExercise } from '../queries'

const UNUSED: ExerciseUsage = { templateCount: 0, activeProgramCount: 0 }

function describeDeletion(name: string, { templateCount, activeProgramCount }: ExerciseUsage) {
  const templates = formatPluralCount(templateCount, 'шаблоне', 'шаблонах', 'шаблонах')
  const programs = formatPluralCount(
    activeProgramCount,
    'активной программе',
    'активных программах',
    'активных программах',
  )
  return [
    `Упражнение «${name}» будет удалено навсегда.`,
    templateCount > 0 && `Используется в ${templates} — записи будут удалены.`,
    activeProgramCount > 0 && `Используется в ${programs} — программы останутся без изменений.`,
  ]
    .filter(Boolean)
    .join('\n')
}

export function useExerciseDeletion() {
  const { confirm } = useConfirmDialog()
  const { mutateAsync: remove } = useDeleteExercise()
  /** Exercises being deleted, from the click until they have left the list. */
  const deletedIds = reactive(new Set<string>())
  // Only the latest click may open a question: a late answer would replace the one being answered.
  let latestPress = 0
  onScopeDispose(() => latestPress++)

  async function isWanted({ id, name }: Exercise): Promise<boolean> {
    const press = ++latestPress
    // The usage is only additional information, so ask even if it can't be loaded.
    const usage = await exercisesApi.getExerciseUsage(id).catch(() => UNUSED)
    if (press !== latestPress) return false
    return confirm({
      title: 'Удалить упражнение?',
      description: describeDeletion(name, usage),
      confirmText: 'Удалить',
      variant: 'destructive',
    })
  }

  async function deleteExercise(exercise: Exercise): Promise<void> {
    const { id } = exercise
    deletedIds.add(id)
    if (!(await isWanted(exercise))) return void deletedIds.delete(id)
    try {
      await remove(id)
      toast.success('Упражнение удалено')
    } catch {
      deletedIds.delete(id) // the write has shown the error
    }
  }

  return { deletedIds, deleteExercise }
}
