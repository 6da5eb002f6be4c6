/*
 * Sends an exercise to a day, or to an entry's alternatives if the place has a target. For a day,
 * it then looks up the new entry in the plan, which the mutation must have refreshed by the time
 * it resolves.
 */
import type { Exercise } from '@/domain/exercise'
import { defaultPrescriptionForType } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import type { NewAlternative, NewEntry } from '@/domain/programRequests'
import { IntensityTechnique } from '@/domain/technique'

import { useDayEditorScope } from '../scope'

type OwnExercise = Pick<Exercise, 'id' | 'exerciseTypeId'>

export interface Place {
  dayId: string
  /** The entry that gets an alternative. */
  target?: ProgramDayEntry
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
  // The same type needs only the id; another type brings its own defaults, with loads only where
  // the plan has them.
  if (exercise.exerciseTypeId === target.exerciseTypeId) return { exerciseId: exercise.id }
  const { weight, rpe, rir, ...blueprint } = describeEntry(exercise)
  const loads = hasLoads && { weight, rpe, rir }
  return { ...blueprint, ...loads, individualSetPrescriptions: [] }
}

/** Adds exercises of the trainer's library to the plan. */
export function useAddition() {
  const { hasLoads, plan, addExercise, addAlternative } = useDayEditorScope()

  // An unknown day counts as empty.
  const listEntries = (dayId: string): readonly ProgramDayEntry[] =>
    plan.value.trainingDays.find(({ id }) => id === dayId)?.exercises ?? []

  /** Gives the new entry, if the plan could be read again. */
  return async function add(
    exercise: OwnExercise,
    { dayId, target }: Place,
  ): Promise<ProgramDayEntry | undefined> {
    const day = { programId: plan.value.id, dayId }
    if (target) {
      const data = describeAlternative(exercise, target, hasLoads)
      await addAlternative.mutateAsync({ ...day, entryId: target.id, data })
      return undefined
    }
    // Has to be noted before the request, or the new entry would count as known.
    const known = new Set(listEntries(dayId).map(({ id }) => id))
    const addedId = await addExercise.mutateAsync({ ...day, data: describeEntry(exercise) })
    // Without an id from the mutation, takes the first entry that is new and belongs to this
    // exercise. If a and b were known and the plan now has a, b and c, c is taken. An entry
    // without originalExerciseId passes as a match, so there being new is all that counts.
    return listEntries(dayId).find(({ id, originalExerciseId = exercise.id }) =>
      addedId ? id === addedId : !known.has(id) && originalExerciseId === exercise.id,
    )
  }
}
