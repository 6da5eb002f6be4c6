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
  /** From the first press until they have left the list. */
  const deletedIds = reactive(new Set<string>())
  // A late answer must not put another question under the trainer's finger.
  let latestPress = 0
  onScopeDispose(() => latestPress++)

  async function isWanted({ id, name }: Exercise): Promise<boolean> {
    const press = ++latestPress
    // Where it is used only helps to decide: without an answer the question is asked all the same.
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
      deletedIds.delete(id) // the write has told why
    }
  }

  return { deletedIds, deleteExercise }
}
