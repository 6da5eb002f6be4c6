import type { ExerciseType } from '@/domain/exercise'
import type {
  IndividualSetPrescription,
  Prescription,
  PrescriptionSavePayload,
} from '@/domain/prescription'
import type {
  ClientFeedbackMode,
  TrainingSplit,
  ProgramDuration,
  ProgramStatus,
  TrainerComment,
  WorkoutDeload,
} from '@/domain/program'
import type { ScheduleMode, DaySchedule } from '@/domain/schedule'

/** The stored form of a prescription. */
export interface PlannedWork {
  prescription: Prescription
  intensityTechniqueId: number
  individualSetPrescriptions: IndividualSetPrescription[]
}

export interface PlannedAlternative {
  id: string
  order: number
  exerciseId: string
  /** The alternative's own prescription; null if that of the main exercise applies. */
  ownWork: PlannedWork | null
}

/** An exercise of a day. Its name and technique are read from the library, so that they stay current. */
export interface PlannedExercise extends PlannedWork {
  id: string
  order: number
  exerciseId: string
  exerciseGroupId: string | null
  note: string | null
  prescriptionModifiedOnUtc: string | null
  alternatives: PlannedAlternative[]
  /** The first date on which it was planned, if that isn't the program's first one. */
  plannedFrom?: string
}

export interface PlannedDay extends DaySchedule {
  id: string
  name: string
  order: number
  exercises: PlannedExercise[]
}

export interface TemplateRow {
  id: string
  trainerId: string
  name: string
  splitId: TrainingSplit
  clientFeedbackModeId: ClientFeedbackMode | null
  scheduleModeId: ScheduleMode | null
  trainingDays: PlannedDay[]
  createdOnUtc: string
}

/** A deleted exercise, kept because results recorded offline may still refer to it. */
export interface FormerExercise extends PlannedExercise {
  trainingDayId: string
  /** The last date on which it was planned; missing for exercises deleted before this was noted. */
  plannedUntil?: string
}

export interface Schedule {
  scheduleModeId: ScheduleMode | null
  trainingDays: readonly (DaySchedule & { id: string })[]
}

/** A schedule that was replaced, with its last date. */
export interface FormerSchedule extends Schedule {
  until: string
}

export interface ProgramRow extends TemplateRow {
  /** The client who trains by the program; null if the trainer does. */
  clientId: string | null
  status: ProgramStatus
  duration: ProgramDuration
  trainerComments: TrainerComment[]
  allowClientAdHocSubstitutions: boolean
  concurrencyVersion: number
  workoutDeloads: WorkoutDeload[]
  formerExercises?: FormerExercise[]
  /** Oldest first. */
  formerSchedules?: FormerSchedule[]
}

export interface ExerciseFacts {
  exerciseTypeId: ExerciseType
  muscleGroupIds: number[]
}

export function readWork(payload: PrescriptionSavePayload): PlannedWork {
  const { intensityTechniqueId, individualSetPrescriptions, ...prescription } = payload
  return { prescription, intensityTechniqueId, individualSetPrescriptions }
}

/** Creates an exercise for a training day. `arrange` sets its `order` later. */
export function planExercise(id: string, exerciseId: string, work: PlannedWork): PlannedExercise {
  return {
    id,
    order: 0,
    exerciseId,
    exerciseGroupId: null,
    note: null,
    ...work,
    prescriptionModifiedOnUtc: null,
    alternatives: [],
  }
}
