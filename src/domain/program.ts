import type {
  ClientFeedbackMode,
  DeloadReason,
  IntensityTechnique,
  ScheduleMode,
  SplitName,
  TrainingSplit,
} from './enumerations'
import type { ExerciseDetails } from './exercise'
import type { IndividualSetPrescription, Prescription } from './prescription'

/** An alternative's own prescription; without one it follows the main exercise. */
export interface PrescriptionOverride {
  prescription: Prescription
  intensityTechniqueId: IntensityTechnique
  intensityTechniqueName: string
  individualSetPrescriptions: IndividualSetPrescription[]
}

/** An exercise that the trainer approved in place of the prescribed one. */
export interface AllowedSubstitution extends ExerciseDetails {
  id: string
  order: number
  exerciseId: string
  exerciseName: string
  videoUrl: string | null
  videoKey: string | null
  prescriptionOverride: PrescriptionOverride | null
}

/** One exercise of a training day. */
export interface ProgramDayEntry extends ExerciseDetails {
  id: string
  /** From 1. */
  order: number
  /** Entries of clients' programs only: results of earlier workouts are found by it. */
  originalExerciseId?: string
  exerciseName: string
  videoUrl: string | null
  videoFileUrl: string | null
  /** The superset that the entry belongs to; its members stand next to each other. */
  exerciseGroupId: string | null
  /** For the trainer alone. */
  note: string | null
  prescription: Prescription
  prescriptionModifiedOnUtc?: string | null
  intensityTechniqueId: IntensityTechnique
  intensityTechniqueName: string
  individualSetPrescriptions: IndividualSetPrescription[] | null
  allowedSubstitutions?: AllowedSubstitution[]
}

/** How often a day is trained: on a weekday, or so many times a week. The other one is null. */
export interface DaySchedule {
  /** 0, Sunday, to 6. */
  dayOfWeek: number | null
  /** 1 to 7. */
  timesPerWeek: number | null
}

export interface TrainingDay extends DaySchedule {
  id: string
  name: string
  /** From 1. */
  order: number
  exercises: ProgramDayEntry[]
}

/** What programs and templates have in common. */
export interface ProgramPlan {
  id: string
  name: string
  split: SplitName
  /** Null counts as Simple. */
  clientFeedbackModeId: ClientFeedbackMode | null
  /** Null counts as Weekdays. */
  scheduleModeId: ScheduleMode | null
  trainingDays: TrainingDay[]
  /** Planned sets of a week by muscle group id. */
  volume?: { setsPerMuscleGroup: Record<string, number> }
}

export type ProgramTemplate = ProgramPlan

export type ProgramStatus = 'Draft' | 'Active' | 'Completed' | 'Expired'

/** A remark on an entry that the client reads. */
export interface TrainerComment {
  id: string
  exerciseEntryId: string
  text: string
}

/** A training day taken lightly on one date. */
export interface WorkoutDeload {
  trainingDayId: string
  recordedDate: string
  reasonId: DeloadReason
}

export interface ProgramDuration {
  startDate: string
  endDate: string
  weeks: number
}

/** A client's program: one mesocycle. */
export interface AssignedProgram extends ProgramPlan {
  clientId: string
  status: ProgramStatus
  duration: ProgramDuration
  completionRate: { completedDays: number }
  trainerComments: TrainerComment[]
  /** Whether the client may replace an exercise without alternatives by any other. */
  allowClientAdHocSubstitutions: boolean
  clientAdHocSubstitutionFeatureAvailable: boolean
  /** Sent back when that permission changes. */
  concurrencyVersion: number
  workoutDeloads?: WorkoutDeload[]
}

export interface ProgramSummary {
  id: string
  name: string
  status: ProgramStatus
  split: SplitName
  startDate: string
  endDate: string
  completionRatePercentage: number
}

export interface ProgramListItem {
  id: string
  name: string
  startDate: string
  endDate: string
  /** The trainer's own program, without a client. */
  isPersonal: boolean
  clientId: string
  split: SplitName
  splitId: TrainingSplit
  completionRatePercentage: number
}

export interface TemplateSummary {
  id: string
  name: string
  createdOnUtc: string
  split: SplitName
  trainingDayCount: number
  plannedSessionCount?: number | null
}
