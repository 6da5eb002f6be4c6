/*
 * Builds recorded exercises and days for tests, with defaults that a test overrides where it
 * matters. Given changes are applied last, so explicit sets win over a load.
 */
import { createSet } from '../sets.fixture'
import type { RecordedDay, RecordedExercise } from './recordedDay'

/**
 * Weight and repetitions of the only set; without a load there are no sets and the volume is zero.
 */
type Changes = Partial<RecordedExercise> & { load?: [weight: number, reps: number] }

/** A recorded bench press with one set. */
export const createExercise = ({ load, ...changes }: Changes = {}): RecordedExercise => ({
  exerciseEntryId: 'press',
  workoutResultId: 'stored press',
  exerciseName: 'Жим лёжа',
  exerciseTypeId: 1,
  originalExerciseId: 'bench press',
  performedExercise: null,
  status: 'Completed',
  sets: load ? [createSet({ weight: load[0], reps: load[1] })] : [],
  note: null,
  isDeload: false,
  deloadReasonId: null,
  substitutionReason: null,
  attachments: [],
  attachmentCount: 0,
  feedback: null,
  ...changes,
})

/**
 * The total of 2 and the volume of 0 are fixed and do not follow from the exercises given.
 */
export const createDay = (...exercises: RecordedExercise[]): RecordedDay => ({
  totalExercises: 2,
  completedExercises: exercises.length,
  totalVolume: 0,
  averageRpe: null,
  exercises,
})
