import { addDaysToDate, daysBetween, parseLocalDate, type LocalDate } from '@/core/dates'
import type { DashboardSummary, TodayWorkout } from '@/domain/clientHome'

export interface DayOfClient {
  date: LocalDate
  summary: DashboardSummary
}

/** `todayWorkout` is undefined while it is unknown whether there is a workout today. */
export type HomeSummary = Omit<DashboardSummary, 'todayWorkout'> & {
  todayWorkout: TodayWorkout | null | undefined
}

/** Monday is 0. */
export const findWeekday = (date: LocalDate): number => (parseLocalDate(date).getDay() + 6) % 7

export const mondayOf = (date: LocalDate): LocalDate => addDaysToDate(date, -findWeekday(date))

/** Builds today's summary from that of an earlier day, without everything that was valid only then. */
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
  // Training days share one set of nutrition targets, rest days another.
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
