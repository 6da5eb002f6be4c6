/*
 * Sample data for tests: a day with nothing planned or recorded, and a workout not yet recorded.
 * Tests spread them and override single fields.
 */
import type { DashboardSummary, TodayWorkout } from '@/domain/clientHome'

export const emptyDay: DashboardSummary = {
  workoutStreak: 0,
  pendingCheckin: null,
  nextCheckin: null,
  todayWorkout: null,
  currentWeight: null,
  nutritionPlan: null,
  weekWorkouts: [null, null, null, null, null, null, null],
  trainerName: 'Марина Соболева',
}

export const workout: TodayWorkout = {
  programId: 'strength',
  dayId: 'upper',
  dayName: 'Верх',
  programName: 'Сила',
  exerciseCount: 2,
  alreadyRecordedToday: false,
}
