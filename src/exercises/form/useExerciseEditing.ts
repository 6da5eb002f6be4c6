/*
 * Holds the state of the dialog for editing an exercise. `start` chooses the exercise, and
 * `readStored` and `save` then work on that one. Saved values are remembered per exercise object,
 * so that reopening it before the list reloads doesn't show the old ones.
 */
import { useQueryClient } from '@tanstack/vue-query'
import { reactive, ref, shallowRef } from 'vue'

import type { Exercise } from '@/domain/exercise'
import { toast } from '@/ui/toast'

import { useUpdateExercise } from '../queries'
import { readStoredExercise } from '../storedExercise'
import {
  createEmptyValues,
  toExerciseUpdate,
  toFormValues,
  type ExerciseFormValues,
} from './values'

export function useExerciseEditing() {
  const queryClient = useQueryClient()
  const isOpen = ref(false)
  const exercise = shallowRef<Exercise>()
  const initialValues = shallowRef(createEmptyValues())
  /** Saved values of exercises that the list hasn't reloaded yet. */
  const savedValues = new WeakMap<Exercise, ExerciseFormValues>()
  const { mutateAsync: update } = useUpdateExercise()

  function start(edited: Exercise): void {
    exercise.value = edited
    // The lookup goes by object, not by id: a new object for the same exercise is converted
    // afresh.
    initialValues.value = savedValues.get(edited) ?? toFormValues(edited)
    isOpen.value = true
  }

  async function readStored(): Promise<ExerciseFormValues | undefined> {
    // Before the first `start` there is no id, and the result is `undefined` without a request.
    const { id } = exercise.value ?? {}
    const stored =
      id && (await readStoredExercise(queryClient, { id, name: initialValues.value.name }))
    return stored ? toFormValues(stored) : undefined
  }

  async function save(values: ExerciseFormValues): Promise<void> {
    // Taken before the wait, so that the values are remembered for the right exercise even if
    // another is opened meanwhile.
    const edited = exercise.value
    if (!edited) return
    await update({ id: edited.id, data: toExerciseUpdate(values) })
    // Reached only when the update succeeded; a failure goes to the caller and leaves the
    // remembered values alone.
    savedValues.set(edited, values)
    toast.success('Упражнение обновлено')
  }

  return reactive({ isOpen, exercise, initialValues, start, readStored, save })
}
