import { reactive, ref, shallowRef } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import type { Exercise } from '@/domain/exercise'
import { toast } from '@/ui/toast'

import { useUpdateExercise } from '../queries'
import { toExerciseUpdate, toFormValues, type ExerciseFormValues } from './values'

export function useExerciseEditing() {
  const isOpen = ref(false)
  const exercise = shallowRef<Exercise>()
  const initialValues = shallowRef<ExerciseFormValues>()
  /** What was saved of records that the list has not read again yet. */
  const savedValues = new WeakMap<Exercise, ExerciseFormValues>()
  const { mutate, isPending } = useUpdateExercise()

  function start(edited: Exercise): void {
    exercise.value = edited
    initialValues.value = savedValues.get(edited) ?? toFormValues(edited)
    isOpen.value = true
  }

  function save(values: ExerciseFormValues): void {
    const edited = exercise.value
    if (!edited) return
    mutate(
      { id: edited.id, data: toExerciseUpdate(values) },
      {
        onSuccess() {
          savedValues.set(edited, values)
          isOpen.value = false
          toast.success('Упражнение обновлено')
        },
        onError: (error) => showApiErrorToast(error, 'Ошибка при обновлении упражнения'),
      },
    )
  }

  return reactive({ isOpen, exercise, initialValues, isPending, start, save })
}
