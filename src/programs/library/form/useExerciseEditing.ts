/*
 * Holds the state of an exercise's edit form: `start` opens it for one exercise, `save` sends the
 * entered values under that exercise's id, and a successful answer closes it. After an error it
 * stays open.
 */
import { computed, reactive, ref, shallowRef } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { toast } from '@/ui/toast'

import type { Exercise } from '../../exercises'
import { useUpdateExercise } from '../queries'
import { toExerciseUpdate, toFormValues, type ExerciseFormValues } from './values'

export function useExerciseEditing() {
  const isOpen = ref(false)
  // Keeps its value after closing. A shallow ref reacts only to a new object, so changes inside
  // the exercise don't recompute `initialValues`.
  const exercise = shallowRef<Exercise>()
  const initialValues = computed(() => exercise.value && toFormValues(exercise.value))
  const { mutate, isPending } = useUpdateExercise()

  function start(edited: Exercise): void {
    exercise.value = edited
    isOpen.value = true
  }

  function save(values: ExerciseFormValues): void {
    if (!exercise.value) return
    mutate(
      { id: exercise.value.id, data: toExerciseUpdate(values) },
      {
        onSuccess() {
          isOpen.value = false
          toast.success('Упражнение обновлено')
        },
        onError: (error) => showApiErrorToast(error, 'Ошибка при обновлении упражнения'),
      },
    )
  }

  return reactive({ isOpen, exercise, initialValues, isPending, start, save })
}
