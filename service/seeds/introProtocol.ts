/*
 * Builds the record of an intro workout for a given day from exercises of the base catalogue. It
 * picks a squat, one cardio and one mobility exercise, and turns each into an entry with typical
 * sets for its type. Ids and times derive from the day and the order, so the same day gives the
 * same protocol.
 */
import type { IntroEntry, IntroProtocol, IntroSet } from '@/domain/client'
import { ExerciseType, type SystemExercise } from '@/domain/exercise'
import { ClientFeedbackMode } from '@/domain/program'

import { baseCatalogue } from '../exercises/catalogue'
import { idFor } from '../ids'

/**
 * Spread into a set before the actual work, so each set has every field and the work overrides
 * only those that apply to its type.
 */
const nothing = {
  weight: null,
  reps: null,
  rpe: null,
  rir: null,
  durationSeconds: null,
  distanceMeters: null,
  avgHr: null,
  maxHr: null,
  holdSeconds: null,
  difficulty: null,
  feedbackModeId: ClientFeedbackMode.Simple,
}

type Work = Partial<Omit<IntroSet, 'id' | 'setNumber'>>

/**
 * The Record type requires an entry for each exercise type, so a new type doesn't compile until
 * its work is added. Strength gives three sets, the other two types one each.
 */
const workOfType: Record<ExerciseType, Work[]> = {
  [ExerciseType.Strength]: [
    { weight: 12, reps: 12, difficulty: 2 },
    { weight: 16, reps: 10, difficulty: 3 },
    { weight: 18, reps: 8, difficulty: 4 },
  ],
  [ExerciseType.Cardio]: [
    { durationSeconds: 600, distanceMeters: 1150, avgHr: 128, maxHr: 146, difficulty: 2 },
  ],
  [ExerciseType.Mobility]: [{ holdSeconds: 30, reps: 2 }],
}

/**
 * The order becomes the last digit of the creation minute, so 2 gives 12:12. It must therefore
 * stay a single digit.
 */
function describeEntry(exercise: SystemExercise, order: number, day: string): IntroEntry {
  // Takes the aliases out, so that the remaining details can be spread into the entry without
  // them.
  const { id, name, aliases: _, ...details } = exercise
  // The id depends on the day and the exercise, so an exercise may occur only once in a protocol.
  const entryId = idFor('intro', day, id)
  return {
    id: entryId,
    order,
    exercise: {
      trainerExerciseId: null,
      systemExerciseId: id,
      exerciseName: name,
      ...details,
      videoUrl: null,
      videoKey: null,
    },
    sets: workOfType[exercise.exerciseTypeId].map((work, index) => ({
      id: idFor(entryId, index),
      setNumber: index + 1,
      ...nothing,
      ...work,
    })),
    note: order === 1 ? 'Колени уходят внутрь на последних повторах' : null,
    createdOnUtc: `${day}T12:1${order}:00.000Z`,
    modifiedOnUtc: null,
  }
}

/** The intro workout of a person who later became a client. */
export function introProtocolOn(day: string): IntroProtocol {
  const squat = baseCatalogue.find(({ name }) => name.startsWith('Приседания с гантелью'))
  const others = [ExerciseType.Cardio, ExerciseType.Mobility].map((type) =>
    baseCatalogue.find(({ exerciseTypeId }) => exerciseTypeId === type),
  )
  // Exercises that the catalogue lacks are dropped before numbering, so the orders run from 1
  // without gaps. The note goes to whichever entry comes first.
  const exercises = [squat, ...others].filter((exercise) => exercise !== undefined)
  return {
    startedOnUtc: `${day}T12:05:00.000Z`,
    completedOnUtc: `${day}T12:55:00.000Z`,
    entries: exercises.map((exercise, index) => describeEntry(exercise, index + 1, day)),
  }
}
