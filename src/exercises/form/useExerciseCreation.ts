import { reactive, ref, shallowRef } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { toast } from '@/ui/toast'

import { useCreateExercise } from '../queries'
import { toNewExercise, type ExerciseFormValues } from './values'

export function useExerciseCreation() {
  const isOpen = ref(false)
  const initialValues = shallowRef<ExerciseFormValues>()
  const { mutate, isPending } = useCreateExercise()

  /** With values, the form begins with them instead of being empty. */
  function start(values?: ExerciseFormValues): void {
    initialValues.value = values
    isOpen.value = true
  }

  function save(values: ExerciseFormValues): void {
    mutate(toNewExercise(values), {
      onSuccess() {
        isOpen.value = false
        toast.success('Упражнение создано')
      },
      onError: (error) => showApiErrorToast(error, 'Ошибка при создании упражнения'),
    })
  }

  return reactive({ isOpen, initialValues, isPending, start, save })
}
