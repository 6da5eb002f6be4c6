import { useQueryClient } from '@tanstack/vue-query'

import { showApiErrorToast } from '@/core/errorToast'
import type { Exercise } from '@/domain/exercise'
import { defaultPrescriptionForType } from '@/domain/prescription'
import type { ProgramDayEntry, ProgramPlan } from '@/domain/program'
import type { NewAlternative, NewEntry } from '@/domain/programRequests'
import { IntensityTechnique } from '@/domain/technique'

import { useDayEditorScope } from '../scope'

type OwnExercise = Pick<Exercise, 'id' | 'exerciseTypeId'>

export interface Place {
  dayId: string
  /** The entry that gets an alternative. */
  target?: ProgramDayEntry
}

interface PlacedExercise {
  id: string
  /** Entries of templates don't tell it. */
  exerciseId?: string
  entry?: ProgramDayEntry
}

function listExercises(plan: ProgramPlan, { dayId, target }: Place): PlacedExercise[] {
  const entries = plan.trainingDays.find(({ id }) => id === dayId)?.exercises ?? []
  return target
    ? (entries.find(({ id }) => id === target.id)?.allowedSubstitutions ?? [])
    : entries.map((entry) => ({ id: entry.id, exerciseId: entry.originalExerciseId, entry }))
}

const describeEntry = ({ id: exerciseId, exerciseTypeId }: OwnExercise): NewEntry => ({
  ...defaultPrescriptionForType(exerciseTypeId),
  exerciseId,
  intensityTechniqueId: IntensityTechnique.None,
})

/** The main exercise's repetitions say nothing to an alternative of another type. */
function describeAlternative(
  exercise: OwnExercise,
  target: ProgramDayEntry,
  hasLoads: boolean,
): NewAlternative {
  if (exercise.exerciseTypeId === target.exerciseTypeId) return { exerciseId: exercise.id }
  const { weight, rpe, rir, ...blueprint } = describeEntry(exercise)
  const loads = hasLoads && { weight, rpe, rir }
  return { ...blueprint, ...loads, individualSetPrescriptions: [] }
}

/** Adds exercises of the trainer's library to the plan. */
export function useAddition() {
  const { toKey, hasLoads, plan, addExercise, addAlternative } = useDayEditorScope()
  const queryClient = useQueryClient()
  /** What a place held before an exercise was sent there, for as long as no answer has come. */
  const unanswered = new Map<string, readonly string[]>()

  async function readPlan(): Promise<ProgramPlan> {
    try {
      return await queryClient.fetchQuery({ queryKey: toKey(plan.value.id) })
    } catch (error) {
      showApiErrorToast(error, 'Не удалось добавить упражнение')
      throw error
    }
  }

  function send(exercise: OwnExercise, { dayId, target }: Place): Promise<unknown> {
    const day = { programId: plan.value.id, dayId }
    if (!target) return addExercise.mutateAsync({ ...day, data: describeEntry(exercise) })
    const data = describeAlternative(exercise, target, hasLoads)
    return addAlternative.mutateAsync({ ...day, entryId: target.id, data })
  }

  /** Gives the new entry, if the plan could be read again. */
  return async function add(exercise: OwnExercise, place: Place) {
    const attempt = [place.dayId, place.target?.id, exercise.id].join()
    const former = unanswered.get(attempt)
    const knownIds = former ?? listExercises(plan.value, place).map(({ id }) => id)
    const findAdded = (current: ProgramPlan) =>
      listExercises(current, place).find(
        ({ id, exerciseId = exercise.id }) => !knownIds.includes(id) && exerciseId === exercise.id,
      )

    // The answer may have been lost, and not the work.
    const arrived = former && findAdded(await readPlan())
    if (!arrived) {
      unanswered.set(attempt, knownIds)
      await send(exercise, place)
    }
    unanswered.delete(attempt)
    return (arrived ?? findAdded(plan.value))?.entry
  }
}
