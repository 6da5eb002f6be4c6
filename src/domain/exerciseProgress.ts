/** A client's progress for their trainer, a client's own, or a trainer's own. */
export type ProgressViewMode = 'trainer-client' | 'client-self' | 'self'

export interface CardioExercise {
  exerciseId: string
  exerciseName: string
}

export interface CardioProgressPoint {
  /** A single day, despite the name: the service sends a point for each day with cardio. */
  weekStart: string
  totalDurationSeconds: number
  totalDistanceMeters: number
  avgHeartRate: number | null
}

export interface CardioProgress {
  /** Oldest first. */
  dataPoints: CardioProgressPoint[]
  hasHeartRateData: boolean
}

export interface CardioRecords {
  longestSessionDurationSeconds: number
  longestSessionDistanceMeters: number
  longestSetDurationSeconds: number
  longestSetDistanceMeters: number
  /** The date of the session that took longest. */
  recordedOn?: string | null
}

export interface MobilityComplianceItem {
  originalExerciseId: string
  exerciseName: string
  lastPerformedOn: string
  sessionsLast30Days: number
  mode: 'hold' | 'reps'
  lastHoldSeconds: number | null
  lastReps: number | null
}

export interface MobilityCompliance {
  exercises: MobilityComplianceItem[]
}
