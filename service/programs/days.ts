/*
 * Changes the list of a plan's training days: adding, editing, removing, duplicating and
 * rescheduling them. Each function returns a list that the caller has to keep, as nothing is
 * stored here. Where days come or go, `renumberOrder` numbers the list again by position.
 */
import { renumberOrder } from '@/domain/order'
import {
  ScheduleMode,
  type DaySchedule,
  buildWeekdaysByDayId,
  toFrequencySchedule,
} from '@/domain/schedule'

import { copyDay, type NewIds } from './copies'
import type { PlannedDay, PlannedExercise } from './plan'

export function addDay(
  days: readonly PlannedDay[],
  day: DaySchedule & { id: string; name: string },
): PlannedDay[] {
  // The 0 is a placeholder; the new day gets its number from its place at the end.
  return renumberOrder([...days, { ...day, order: 0, exercises: [] }])
}

export function changeDay(
  days: readonly PlannedDay[],
  dayId: string,
  changes: Partial<DaySchedule & { name: string }>,
): PlannedDay[] {
  // An id that no day has leaves the days as they are.
  return days.map((day) => (day.id === dayId ? { ...day, ...changes } : day))
}

export function removeDay(days: readonly PlannedDay[], dayId: string): PlannedDay[] {
  return renumberOrder(days.filter((day) => day.id !== dayId))
}

/** Inserts the copy after the original. */
export function duplicateDay(
  days: readonly PlannedDay[],
  dayId: string,
  newIds: NewIds,
): PlannedDay[] {
  return renumberOrder(
    days.flatMap((day) => {
      if (day.id !== dayId) return day
      return [day, { ...copyDay(day, newIds), name: `${day.name} (копия)` }]
    }),
  )
}

/** Gives each day a weekday or, for a schedule by frequency, at least one session a week. */
export function switchSchedule(
  days: readonly PlannedDay[],
  mode: ScheduleMode,
  weekdaysByDayId: Readonly<Record<string, number>> | null,
): PlannedDay[] {
  if (mode === ScheduleMode.Frequency) {
    return days.map((day) => ({ ...day, ...toFrequencySchedule(day) }))
  }
  // Later entries win, so a weekday given by the caller replaces the derived one. Spreading null
  // adds nothing.
  const weekdays = {
    ...buildWeekdaysByDayId({ scheduleModeId: mode, trainingDays: days }),
    ...weekdaysByDayId,
  }
  // `??` keeps weekday 0, which `||` would turn into null.
  return days.map((day) => ({ ...day, dayOfWeek: weekdays[day.id] ?? null, timesPerWeek: null }))
}

/** Changes the exercises of one day. */
export function changeExercises(
  days: readonly PlannedDay[],
  dayId: string,
  change: (exercises: PlannedExercise[]) => PlannedExercise[],
): PlannedDay[] {
  return days.map((day) => (day.id === dayId ? { ...day, exercises: change(day.exercises) } : day))
}
