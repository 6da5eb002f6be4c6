import type { ExerciseDetails } from './exercise'
import { findLimitFault, WEEKS_LIMITS } from './figureLimits'
import type { IndividualSetPrescription, Prescription } from './prescription'
import type { DaySchedule, ScheduleMode } from './schedule'
import type { DeloadReason } from './workout'

export type TrainingSplit = 1 | 2 | 3 | 4 | 5

export const SPLIT_ID_BY_NAME = {
  'Full Body': 1,
  'Upper/Lower': 2,
  'Push/Pull/Legs': 3,
  'Bro Split': 4,
  Custom: 5,
} as const satisfies Record<string, TrainingSplit>

export type SplitName = keyof typeof SPLIT_ID_BY_NAME

export const SPLIT_LABELS: Readonly<Record<TrainingSplit, string>> = {
  1: 'Всё тело',
  2: 'Верх / Низ',
  3: 'Тяни / Толкай / Ноги',
  4: 'Сплит по группам',
  5: 'Своя',
}

function isSplitName(name: string): name is SplitName {
  return Object.hasOwn(SPLIT_ID_BY_NAME, name)
}

export const SPLIT_NAMES: Readonly<Record<TrainingSplit, SplitName>> = {
  1: 'Full Body',
  2: 'Upper/Lower',
  3: 'Push/Pull/Legs',
  4: 'Bro Split',
  5: 'Custom',
}

export function splitIdFromName(name: string | null | undefined): TrainingSplit | null {
  return name && isSplitName(name) ? SPLIT_ID_BY_NAME[name] : null
}

/** Unknown names are shown as the service sends them. */
export function toSplitLabel(name: string): string {
  const id = splitIdFromName(name)
  return id ? SPLIT_LABELS[id] : name
}

export const isProgramLength = (weeks: number | null): weeks is number =>
  weeks !== null && !findLimitFault(WEEKS_LIMITS, weeks)

/** How clients rate their sets: on the five-step scale, or with RPE and RIR numbers. */
export const ClientFeedbackMode = { Simple: 1, Advanced: 2 } as const
export type ClientFeedbackMode = (typeof ClientFeedbackMode)[keyof typeof ClientFeedbackMode]

export const CLIENT_FEEDBACK_MODE_LABELS: Readonly<Record<ClientFeedbackMode, string>> = {
  1: 'Простая шкала',
  2: 'Числа RPE/RIR',
}

export const ExerciseGroupType = { Superset: 1, GiantSet: 2, DropSet: 3 } as const
export type ExerciseGroupType = (typeof ExerciseGroupType)[keyof typeof ExerciseGroupType]

/** An alternative's own prescription; without one it follows the main exercise. */
export interface PrescriptionOverride {
  prescription: Prescription
  intensityTechniqueId: number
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
  /** Identifies the exercise in the results of earlier workouts. Only clients' programs have it. */
  originalExerciseId?: string
  exerciseName: string
  videoUrl: string | null
  videoFileUrl: string | null
  /** The superset that the entry belongs to; its members stand next to each other. */
  exerciseGroupId: string | null
  /** A note that only the trainer sees. */
  note: string | null
  prescription: Prescription
  prescriptionModifiedOnUtc?: string | null
  intensityTechniqueId: number
  intensityTechniqueName: string
  individualSetPrescriptions: IndividualSetPrescription[] | null
  allowedSubstitutions?: AllowedSubstitution[]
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

/** The states of a person's programs after one of them was activated, which completes the running one. */
export const afterActivation =
  (id: string, status: ProgramStatus = 'Active') =>
  <Program extends { id: string; status: ProgramStatus }>(program: Program): Program => {
    if (program.id === id) return { ...program, status }
    return program.status === 'Active' ? { ...program, status: 'Completed' } : program
  }

export const isStarted = (program: { status: ProgramStatus } | null): boolean =>
  program !== null && program.status !== 'Draft'

export const PROGRAM_STATUS_LABELS: Readonly<Record<ProgramStatus, string>> = {
  Draft: 'Черновик',
  Active: 'Активна',
  Completed: 'Завершена',
  Expired: 'Истекла',
}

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

/** A program that somebody trains by for some weeks. */
export interface Mesocycle extends ProgramPlan {
  status: ProgramStatus
  duration: ProgramDuration
  completionRate?: { completedDays: number }
  workoutDeloads?: WorkoutDeload[]
}

/** A trainer's own program. */
export interface SelfTrainingProgram extends Mesocycle {
  completionRate?: { completedDays: number; percentage: number }
}

/** A client's program. */
export interface AssignedProgram extends Mesocycle {
  clientId: string
  completionRate: { completedDays: number }
  trainerComments: TrainerComment[]
  /** Whether the client may replace an exercise without alternatives by any other. */
  allowClientAdHocSubstitutions: boolean
  clientAdHocSubstitutionFeatureAvailable: boolean
  /** Must be sent back with a change of `allowClientAdHocSubstitutions`. */
  concurrencyVersion: number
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

export type SelfProgramHistoryItem = Omit<ProgramSummary, 'split'>

/** The active program, else the first one. */
export const findCurrentProgram = (
  programs: readonly ProgramSummary[],
): ProgramSummary | undefined => programs.find(({ status }) => status === 'Active') ?? programs[0]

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
