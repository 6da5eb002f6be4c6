import type { DeloadReason } from './workout'

/** One training day that a client recorded on one date. */
export interface WorkoutFeedSession {
  clientId: string
  clientName: string
  avatarUrl: string | null
  programId: string
  programName: string
  trainingDayId: string
  trainingDayName: string
  recordedDate: string
  totalExercises: number
  completedExercises: number
  /** Recorded exercises without the skipped ones. */
  doneCount: number
  skippedCount: number
  partialCount: number
  substitutedCount: number | null
  averageRpe: number | null
  /** Kilograms. */
  totalVolume: number
  hasDeload: boolean
  deloadReasonId: DeloadReason | null
  exercises: { attachmentCount?: number }[]
}

export interface WorkoutFeed {
  /** The newest first. */
  sessions: WorkoutFeedSession[]
}
