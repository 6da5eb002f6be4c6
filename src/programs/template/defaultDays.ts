/*
 * Provides the days that a new template starts with, named according to its split and carrying
 * either a weekday or, in frequency mode, a number of sessions a week.
 */
import type { TrainingSplit } from '@/domain/program'
import type { NewTemplate } from '@/domain/programRequests'
import { ScheduleMode } from '@/domain/schedule'

type NewDay = NewTemplate['days'][number]

/** Names with their weekdays. */
const WEEKDAY_PLANS: Readonly<Record<TrainingSplit, readonly (readonly [string, number])[]>> = {
  1: [
    ['Тренировка A', 1],
    ['Тренировка B', 3],
    ['Тренировка C', 5],
  ],
  2: [
    ['Верх A', 1],
    ['Низ A', 2],
    ['Верх B', 4],
    ['Низ B', 5],
  ],
  3: [
    ['Толкай', 1],
    ['Тяни', 2],
    ['Ноги', 3],
  ],
  4: [
    ['Грудь', 1],
    ['Спина', 2],
    ['Плечи', 3],
    ['Руки', 4],
    ['Ноги', 5],
  ],
  5: [['День 1', 1]],
}

/** Names with sessions a week, for splits that repeat a day within the week. */
const FREQUENCY_PLANS: Partial<typeof WEEKDAY_PLANS> = {
  1: [['Full Body', 3]],
  2: [
    ['Верх', 2],
    ['Низ', 2],
  ],
}

/** The initial days of a new template. */
export function defaultTemplateDays(
  splitId: TrainingSplit,
  scheduleModeId: ScheduleMode,
): NewDay[] {
  const byWeekday = WEEKDAY_PLANS[splitId]
  if (scheduleModeId !== ScheduleMode.Frequency) {
    return byWeekday.map(([name, dayOfWeek]) => ({ name, dayOfWeek }))
  }
  // Splits without a frequency plan reuse the weekday names once a week: split 3 gives three days
  // with 1 session each, while split 2 has its own plan of two days with 2 each.
  const byFrequency = FREQUENCY_PLANS[splitId] ?? byWeekday.map(([name]) => [name, 1] as const)
  return byFrequency.map(([name, timesPerWeek]) => ({ name, dayOfWeek: null, timesPerWeek }))
}
