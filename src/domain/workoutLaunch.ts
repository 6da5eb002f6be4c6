import type { TrainingDay } from './program'
import type { WorkoutResult } from './workout'

export interface WorkoutLaunchDay extends TrainingDay {
  lastRecordedDate: string | null
  completedExerciseCount: number
  totalExerciseCount: number
  /** True for the day that comes next. */
  isNext: boolean
}

/** What a trainer needs to start a workout with one client. */
export interface WorkoutLaunchClient {
  clientId: string
  clientName: string
  program: { id: string; name: string; trainingDays: WorkoutLaunchDay[] }
  resultsByDay: { dayId: string; results: WorkoutResult[] }[]
  nextDayId: string | null
  isNewRound: boolean
  lastRecordedDate: string | null
}

/** All clients with a current program. */
export interface WorkoutLaunch {
  clients: WorkoutLaunchClient[]
}
