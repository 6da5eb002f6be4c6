import { formatShortDate } from '@/core/format'
import { clampTimesPerWeek, formatTimesPerWeek } from '@/domain/schedule'
import type { WorkoutLaunchDay } from '@/domain/workoutLaunch'

/** How often a day is trained, where the weekday does not tell, and when it was last. */
export function describeRhythm(day: WorkoutLaunchDay): string {
  const { dayOfWeek, timesPerWeek, lastRecordedDate } = day
  const isCounted = dayOfWeek === null || clampTimesPerWeek(timesPerWeek) > 1
  const last = lastRecordedDate ? `Последняя: ${formatShortDate(lastRecordedDate)}` : 'Нет записей'
  return [...(isCounted ? [formatTimesPerWeek(timesPerWeek)] : []), last].join(' · ')
}
