export interface PendingCheckin {
  checkInId: string
  dueDate: string
  /** Negative when overdue. */
  daysRemaining: number
}

export interface NextCheckin {
  nextDueDate: string
  nextWindowOpensOn?: string
  daysRemaining: number
}

export interface TodayWorkout {
  programId: string
  dayId: string
  dayName: string
  programName: string
  exerciseCount: number
  alreadyRecordedToday: boolean
}

export interface CurrentWeight {
  /** Kilograms. */
  currentWeight: number
  trend: 'up' | 'down' | 'stable' | null
  /** Kilograms a week, signed. */
  weeklyChange: number | null
}

export interface NutritionToday {
  calories: number | null
  protein: number | null
  fat: number | null
  carbs: number | null
  isTrainingDay: boolean
}

/** True: a workout was recorded; false: a planned one was missed; null: nothing to mark. */
export type WorkoutMark = boolean | null

export interface DashboardSummary {
  workoutStreak: number
  pendingCheckin: PendingCheckin | null
  nextCheckin: NextCheckin | null
  todayWorkout: TodayWorkout | null
  currentWeight: CurrentWeight | null
  nutritionPlan: NutritionToday | null
  /** One mark for each day of the current week, from Monday to Sunday. */
  weekWorkouts: WorkoutMark[]
  trainerName: string
}
