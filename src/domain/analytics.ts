interface WeightDirections {
  gainingCount: number
  losingCount: number
  stableCount: number
}

export type WeightTrendBasis = 'byMeasurements' | 'byAverages'

/** Figures on all clients of a trainer. Shares are percentages, null where nothing is known. */
export interface AnalyticsSummary {
  retention: {
    retention30: number | null
    retention60: number | null
    retention90: number | null
    cohort30Size: number
    cohort60Size: number
    cohort90Size: number
  }
  trainingCompliance: {
    avgCompletionRate: number | null
    activeProgramCount: number
  }
  /** How many clients gain, lose or keep weight. */
  weightTrends: Record<WeightTrendBasis, WeightDirections>
  /** Check-ins of the last 30 days. */
  checkInCompliance: {
    totalCheckIns: number
    compliancePercent: number | null
    completedCheckIns: number
    missedCheckIns: number
  }
  /** Workouts of the last 30 days. */
  engagement: {
    totalWorkoutDays: number
    /** The average of the active clients. */
    avgWorkoutsPerWeek: number | null
    activeClients: number
  }
}
