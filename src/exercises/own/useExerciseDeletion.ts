import { onScopeDispose } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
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

/** Returns the function that deletes an exercise, once the trainer has read where it is used. */
export function useExerciseDeletion() {
  const { confirm } = useConfirmDialog()
  const { mutate } = useDeleteExercise()
  // A late answer must not put another question under the trainer's finger.
  let latestPress = 0
  onScopeDispose(() => latestPress++)

  return async ({ id, name }: Exercise): Promise<void> => {
    const press = ++latestPress
    // Where it is used only helps to decide: without an answer the question is asked all the same.
    const usage = await exercisesApi.getExerciseUsage(id).catch(() => UNUSED)
    if (press !== latestPress) return
    const isConfirmed = await confirm({
      title: 'Удалить упражнение?',
      description: describeDeletion(name, usage),
      confirmText: 'Удалить',
      variant: 'destructive',
    })
    if (!isConfirmed) return
    mutate(id, {
      onSuccess: () => toast.success('Упражнение удалено'),
      onError: (error) => showApiErrorToast(error, 'Ошибка при удалении'),
    })
  }
}
