/*
 * Holds the state of the dialog for a new exercise: `start` sets its values and opens it, and
 * `save` sends what was entered.
 */
import { reactive, ref, shallowRef } from 'vue'

import { toast } from '@/ui/toast'

import { useCreateExercise } from '../queries'
import { createEmptyValues, toNewExercise, type ExerciseFormValues } from './values'

export function useExerciseCreation() {
  const isOpen = ref(false)
  const initialValues = shallowRef(createEmptyValues())
  const { mutateAsync: create } = useCreateExercise()

  function start(values = createEmptyValues()): void {
    initialValues.value = values
    isOpen.value = true
  }

  async function save(values: ExerciseFormValues): Promise<void> {
    // A failure skips the toast and reaches the caller, which can then keep the entered values.
    await create(toNewExercise(values))
    toast.success('Упражнение создано')
  }

  return reactive({ isOpen, initialValues, start, save })
}
