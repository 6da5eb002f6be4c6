import type { ExerciseType, ExerciseDetails } from './exercise'
import type { Labels } from './labels'

export const SetFeedbackMode = { None: 0, Simple: 1, Advanced: 2 } as const
export type SetFeedbackMode = (typeof SetFeedbackMode)[keyof typeof SetFeedbackMode]

export const DIFFICULTY_LABELS: Labels = {
  1: 'легко',
  2: 'комфортно',
  3: 'ощутимо',
  4: 'тяжело',
  5: 'на пределе',
}

export const DeloadReason = { Illness: 1, Menstruation: 2, Fatigue: 3, Other: 4 } as const
export type DeloadReason = (typeof DeloadReason)[keyof typeof DeloadReason]

export const DELOAD_REASON_LABELS: Readonly<Record<DeloadReason, string>> = {
  1: 'Болезнь',
  2: 'Месячные',
  3: 'Общее утомление',
  4: 'Другое',
}

/** "Разгрузка · Болезнь". */
export const describeDeload = (reasonId: DeloadReason | null | undefined): string =>
  ['Разгрузка', reasonId && DELOAD_REASON_LABELS[reasonId]].filter(Boolean).join(' · ')

export type WorkoutResultStatus = 'Completed' | 'PartiallyDone' | 'Skipped' | 'Substituted'

export interface WorkoutSet {
  /** From 1. */
  setNumber: number
  /** Kilograms. */
  weight: number | null
  reps: number | null
  rpe: number | null
  /** Repetitions in reserve. */
  rir: number | null
  durationSeconds: number | null
  avgHr: number | null
  maxHr: number | null
  distanceMeters: number | null
  holdSeconds: number | null
  /** 1 to 5, on the simple scale. */
  difficulty: number | null
  feedbackModeId?: SetFeedbackMode | null
}

export const emptySet = (setNumber: number): WorkoutSet => ({
  setNumber,
  weight: null,
  reps: null,
  rpe: null,
  rir: null,
  durationSeconds: null,
  avgHr: null,
  maxHr: null,
  distanceMeters: null,
  holdSeconds: null,
  difficulty: null,
})

/** Ignores what the service adds to sets, and fields that it leaves out because they are empty. */
export function areSameSets(sets: readonly WorkoutSet[], others: readonly WorkoutSet[]): boolean {
  const fields = Object.keys(emptySet(1)) as (keyof WorkoutSet)[]
  const describe = (all: readonly WorkoutSet[]): string =>
    JSON.stringify(
      all
        .toSorted((a, b) => a.setNumber - b.setNumber)
        .map((set) => fields.map((field) => set[field] ?? null)),
    )
  return describe(sets) === describe(others)
}

/** A set of a stored result tells which personal records it set. */
export interface RecordedSet extends WorkoutSet {
  isMaxWeightPr?: boolean
  isMaxRepsPr?: boolean
  isLongestDurationPr?: boolean
  isLongestDistancePr?: boolean
  isMaxHoldPr?: boolean
}

/** The exercise done instead of the prescribed one, with its details on that date. */
export interface PerformedExercise extends ExerciseDetails {
  exerciseId: string
  exerciseName: string
  videoUrl: string | null
  videoKey: string | null
}

export interface WorkoutFeedback {
  text: string
  mediaUrls?: string[]
}

/** Whether the stored feedback is the sent one, whose media are named by storage keys. */
export function isGiven(
  sent: WorkoutFeedback,
  stored: WorkoutFeedback | null | undefined,
): boolean {
  const urls = stored?.mediaUrls ?? []
  return (
    stored?.text === sent.text &&
    (sent.mediaUrls === undefined ||
      (sent.mediaUrls.length === urls.length &&
        sent.mediaUrls.every((key) => urls.some((url) => url.includes(key)))))
  )
}

export interface WorkoutResultAttachment {
  id: string
  url: string
  /** Null: a video of the whole exercise. */
  setNumber: number | null
}

/** A video uploaded for a result. */
export interface WorkoutAttachmentKey {
  storageKey: string
  contentType: string
  fileSize: number
  setNumber?: number | null
}

/** The library from which a client chose another exercise: the trainer's own, or the base catalogue. */
export type ExerciseSource = 'Trainer' | 'System'

/** One exercise recorded on one date. */
export interface WorkoutResult {
  id: string
  exerciseEntryId: string
  recordedDate: string
  recordedBy: string
  status: WorkoutResultStatus
  /** Empty for a skipped exercise. */
  sets: RecordedSet[]
  /** Written by the person who trained. */
  note: string | null
  feedback: WorkoutFeedback | null
  createdOnUtc: string
  modifiedOnUtc: string | null
  isDeload: boolean
  deloadReasonId: DeloadReason | null
  attachments: WorkoutResultAttachment[]
  performedExercise: PerformedExercise | null
  substitutionReason: string | null
  substitutionOrigin?: 'ClientAdHoc' | null
  performedExerciseSource?: ExerciseSource | null
}

/** What was chosen instead of the prescribed exercise: exactly one of the three ids is set. */
export interface SubstitutionSelection {
  allowedSubstitutionId?: string
  adHocExerciseId?: string
  adHocSystemExerciseId?: string
  substitutionReason: string
  performedExercise: PerformedExercise
}

/** An exercise of a program on the date on which it was done. */
export interface DatedExercise {
  programId: string
  trainingDayId: string
  exerciseEntryId: string
  recordedDate: string
}

/** A new result of one exercise. A skipped exercise has no sets. */
export interface NewWorkoutResult extends DatedExercise {
  sets?: WorkoutSet[]
  note?: string
  videos?: WorkoutAttachmentKey[]
  substitution?: SubstitutionSelection | null
  /** Set when the workout was a deload. */
  deloadReasonId: DeloadReason | null
}

/** A correction of a recorded result. */
export interface WorkoutResultChange {
  /** The exercise wasn't done after all, or stays skipped. */
  isSkipped?: boolean
  /**
   * When the corrected content was stored, by which the service notices that somebody else has changed it
   * since. Missing if it was unsent.
   */
  version?: string
  /** Undefined keeps the recorded sets. */
  sets?: WorkoutSet[]
  note: string
  newVideos?: WorkoutAttachmentKey[]
  /** Undefined keeps the recorded substitution; null removes it. */
  substitution?: SubstitutionSelection | null
}

export interface WorkoutDaySummaryExercise extends Pick<
  WorkoutResult,
  | 'exerciseEntryId'
  | 'performedExercise'
  | 'status'
  | 'sets'
  | 'note'
  | 'isDeload'
  | 'deloadReasonId'
  | 'substitutionReason'
  | 'substitutionOrigin'
  | 'attachments'
  | 'feedback'
> {
  workoutResultId: string
  /** The name of the prescribed exercise. */
  exerciseName: string
  exerciseTypeId: ExerciseType
  originalExerciseId: string
  attachmentCount: number
}

/** One training day on one date. */
export interface WorkoutDaySummary {
  totalExercises: number
  completedExercises: number
  substitutedExercises?: number
  /** Kilograms. */
  totalVolume: number
  averageRpe: number | null
  exercises: WorkoutDaySummaryExercise[]
}

export interface ProgramDayStatus {
  trainingDayId: string
  lastCompletedDate: string | null
}

export interface ClientWorkoutSummary {
  completedDays: number
  expectedDays: number
}

/** What a trainer answered on a result, as the client's feed shows it. */
export interface WorkoutFeedbackItem {
  workoutResultId: string
  exerciseName: string
  programName: string
  trainingDayName: string
  recordedDate: string
  /** The sets in words; may be empty. */
  sets: string
  feedback: WorkoutFeedback
}

/** An exercise that the client may do instead of a prescribed one. */
export interface SubstitutionCandidate extends ExerciseDetails {
  id: string
  source: ExerciseSource
  name: string
  videoUrl: string | null
}

export interface SubstitutionCandidatePage {
  items: SubstitutionCandidate[]
  totalCount: number
}

export interface AdHocOperationStatus {
  /** Any other state than "Applied" and "Deleted" counts as neither. */
  state: string
  workoutResultId: string | null
}

/** Skipped exercises have a result, too. */
export const isDone = ({ status }: { status: WorkoutResultStatus }): boolean => status !== 'Skipped'
