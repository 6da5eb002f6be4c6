/*
 * Adds, prescribes, removes and promotes the alternatives of a planned exercise. Each function
 * returns a new exercise and leaves the given one unchanged, so the caller has to store the
 * result. An alternative whose `ownWork` is null follows the prescription of the main exercise.
 */
import { renumberOrder } from '@/domain/order'

import type { PlannedAlternative, PlannedExercise, PlannedWork } from './plan'

export function addAlternative(
  exercise: PlannedExercise,
  alternative: Omit<PlannedAlternative, 'order'>,
): PlannedExercise {
  // The 0 only fills the required field until the whole list is renumbered.
  const alternatives = [...exercise.alternatives, { ...alternative, order: 0 }]
  return { ...exercise, alternatives: renumberOrder(alternatives) }
}

export function prescribeAlternative(
  exercise: PlannedExercise,
  alternativeId: string,
  ownWork: PlannedWork,
): PlannedExercise {
  // An unknown id changes no alternative.
  const alternatives = exercise.alternatives.map((alternative) =>
    alternative.id === alternativeId ? { ...alternative, ownWork } : alternative,
  )
  return { ...exercise, alternatives }
}

export function removeAlternative(
  exercise: PlannedExercise,
  alternativeId: string,
): PlannedExercise {
  const alternatives = exercise.alternatives.filter(({ id }) => id !== alternativeId)
  return { ...exercise, alternatives: renumberOrder(alternatives) }
}

/** Swaps the alternative with the main exercise. */
export function promoteAlternative(
  exercise: PlannedExercise,
  alternativeId: string,
): PlannedExercise {
  const promoted = exercise.alternatives.find(({ id }) => id === alternativeId)
  if (!promoted) return exercise
  const { prescription, intensityTechniqueId, individualSetPrescriptions } = exercise
  const formerWork = { prescription, intensityTechniqueId, individualSetPrescriptions }
  // Spreading a null `ownWork` adds nothing, so the main prescription stays and the swapped
  // alternative remains without its own. Otherwise the two trade work: if the alternative holds
  // for 40 seconds, the main entry now does, and the alternative receives the former main work.
  // Ids and order stay in place, so the same id can undo the swap.
  return {
    ...exercise,
    ...promoted.ownWork,
    exerciseId: promoted.exerciseId,
    alternatives: exercise.alternatives.map((alternative) =>
      alternative === promoted
        ? {
            ...promoted,
            exerciseId: exercise.exerciseId,
            ownWork: promoted.ownWork && formerWork,
          }
        : alternative,
    ),
  }
}
