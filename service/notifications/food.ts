/*
 * Turns a client's food days into notifications for the trainer: about single days more than 20 %
 * off the calorie target, and on Mondays about the week before. tellOfFood fetches the food days
 * once and goes over them by day and then by week, while describeDeviation and describeWeek write
 * the texts. tellInTheMorning drops dates outside the period and uses the date as the occasion, so
 * a second run over the same days doesn't repeat these two kinds.
 */
import { NotificationType } from '@/domain/notification'

import { countDays, formatNumber } from '../dashboard/words'
import { addDays, weekdayOf } from '../dates'
import { foodDaysOf, type FoodDay } from '../nutrition/foodDays'
import type { ClientRow } from '../people'
import { tellOfFirstFood } from './events'
import { isWithin, morningOf, tellInTheMorning, type Days } from './mornings'

const MONDAY = 1
const FARTHEST = 0.2

/** The relative deviation: 0.2 is 20 % above the target. Null without a target. */
const deviationOf = ({ eaten, target }: FoodDay): number | null =>
  target?.calories ? eaten.calories / target.calories - 1 : null

/**
 * 2500 eaten with a target of 2000 is a deviation of 0.25, shown as "+25 %". The rounding is only
 * for the text: 0.204 is over the limit and gets reported, although it reads "+20 %".
 */
function describeDeviation({ eaten, target }: FoodDay, deviation: number): string {
  const [calories, wanted] = [eaten.calories, target?.calories ?? 0].map(Math.round)
  const percent = `${deviation > 0 ? '+' : '−'}${Math.round(Math.abs(deviation) * 100)} %`
  return `${formatNumber(calories ?? 0)} ккал при цели ${formatNumber(wanted ?? 0)}, ${percent}`
}

function describeWeek(week: readonly FoodDay[]): string {
  const filled = `дневник заполнен ${countDays(week.length)} из 7`
  const deviations = week.map(deviationOf).filter((deviation) => deviation !== null)
  // Without a single calorie target there is nothing to be close to, so the text ends after the
  // number of filled days.
  if (deviations.length === 0) return filled
  const close = deviations.filter((deviation) => Math.abs(deviation) <= FARTHEST)
  return `${filled}, близко к цели — ${close.length}`
}

/** Notifies in the morning about a day far from its target, and on Mondays about the week. */
export function tellOfFood(client: ClientRow, days: Days): void {
  // Includes this morning, since its notification is about yesterday.
  const mornings = { ...days, today: addDays(days.today, 1) }
  const foodDays = foodDaysOf(client.id, addDays(days.today, -1))
  const [first] = foodDays
  if (first && isWithin(first.date, days)) tellOfFirstFood(client, morningOf(first.date))
  for (const day of foodDays) {
    const deviation = deviationOf(day)
    if (deviation === null || Math.abs(deviation) <= FARTHEST) continue
    const type = NotificationType.DailyMacroDeviationDetected
    const about = describeDeviation(day, deviation)
    tellInTheMorning(client, mornings, { type, date: addDays(day.date, 1), about })
  }
  for (let date = days.from; date <= days.today; date = addDays(date, 1)) {
    if (weekdayOf(date) !== MONDAY) continue
    // The seven days before this Monday, without the Monday itself: Monday the 13th covers the 6th
    // to the 12th.
    const week = foodDays.filter((day) => day.date >= addDays(date, -7) && day.date < date)
    const type = NotificationType.FoodDiaryWeeklyCompliance
    // A week without food days is skipped, not reported as 0 of 7.
    if (week.length > 0)
      tellInTheMorning(client, mornings, { type, date, about: describeWeek(week) })
  }
}
