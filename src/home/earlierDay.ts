import { addDaysToDate, daysBetween, parseLocalDate, type LocalDate } from '@/core/dates'
import type { DashboardSummary, TodayWorkout } from '@/domain/clientHome'

export interface DayOfClient {
  date: LocalDate
  summary: DashboardSummary
}

/** Undefined: nobody can say now whether there is a workout today. */
export type HomeSummary = Omit<DashboardSummary, 'todayWorkout'> & {
  todayWorkout: TodayWorkout | null | undefined
}

/** Monday is 0. */
export const findWeekday = (date: LocalDate): number => (parseLocalDate(date).getDay() + 6) % 7

export const mondayOf = (date: LocalDate): LocalDate => addDaysToDate(date, -findWeekday(date))

/** What an earlier day still tells of today: nothing that was meant for that day alone. */
export function carryOver(
  { date, summary }: DayOfClient,
  today: LocalDate,
  todayWorkout: TodayWorkout | null | undefined,
  isTrainingDay: boolean,
): HomeSummary {
  const { pendingCheckin, nextCheckin, nutritionPlan, weekWorkouts } = summary
  const daysPassed = daysBetween(date, today)
  const countOn = <Checkin extends { daysRemaining: number }>(checkin: Checkin): Checkin => ({
    ...checkin,
    daysRemaining: checkin.daysRemaining - daysPassed,
  })
  // Days of one kind, with a training or without, have the same targets.
  const isSameKindOfDay = nutritionPlan?.isTrainingDay === isTrainingDay
  return {
    ...summary,
    todayWorkout,
    pendingCheckin: pendingCheckin && countOn(pendingCheckin),
    nextCheckin: nextCheckin && countOn(nextCheckin),
    nutritionPlan: isSameKindOfDay ? nutritionPlan : null,
    weekWorkouts: mondayOf(date) === mondayOf(today) ? weekWorkouts : weekWorkouts.map(() => null),
  }
}
