import { formatShortDate } from '@/core/format'
import { clampTimesPerWeek, formatTimesPerWeek } from '@/domain/schedule'
import type { WorkoutLaunchDay } from '@/domain/workoutLaunch'

/** The day's last date, and how often a week it is trained if that is more than once or on any weekday. */
export function describeRhythm(day: WorkoutLaunchDay): string[] {
  const { dayOfWeek, timesPerWeek, lastRecordedDate } = day
  const isCounted = dayOfWeek === null || clampTimesPerWeek(timesPerWeek) > 1
  const last = lastRecordedDate ? `Последняя: ${formatShortDate(lastRecordedDate)}` : 'Нет записей'
  return [...(isCounted ? [formatTimesPerWeek(timesPerWeek)] : []), last]
}
