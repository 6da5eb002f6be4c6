/*
 * Turns the schedule of a program's days into weekly counts, completion percentages, Russian texts
 * and weekday proposals. Session numbers from days pass through `clampTimesPerWeek` before they
 * are added up or written, so a missing value acts as one session. The schedule mode decides
 * whether a program's sessions are summed from its days or equal the number of days.
 */
import { formatPluralCount } from '@/core/format'

import { type Labels, labelOptions } from './labels'

/** Weekdays count from 0, Sunday. */
export const WEEKDAY_LABELS: Labels = {
  0: 'Воскресенье',
  1: 'Понедельник',
  2: 'Вторник',
  3: 'Среда',
  4: 'Четверг',
  5: 'Пятница',
  6: 'Суббота',
}

/**
 * Lists the week from Monday while keeping Sunday's number 0. `defaultWeekdayForDay` picks from
 * this list by index, so its order also decides the proposed weekdays.
 */
export const WEEKDAY_OPTIONS = [1, 2, 3, 4, 5, 6, 0].map((value) => ({
  value,
  label: WEEKDAY_LABELS[value] ?? '',
}))

export const ScheduleMode = { Weekdays: 1, Frequency: 2 } as const
export type ScheduleMode = (typeof ScheduleMode)[keyof typeof ScheduleMode]

export const SCHEDULE_MODE_LABELS: Readonly<Record<ScheduleMode, string>> = {
  1: 'По дням недели',
  2: 'По частоте',
}

export const SCHEDULE_MODE_OPTIONS = labelOptions(SCHEDULE_MODE_LABELS)

/**
 * The three forms follow Russian plurals: 1 раз, 2 раза, 5 раз.
 */
export function timesPerWeekLabel(times: number): string {
  return `${formatPluralCount(times, 'раз', 'раза', 'раз')}/нед.`
}

export const TIMES_PER_WEEK_OPTIONS = [1, 2, 3, 4, 5, 6, 7].map((value) => ({
  value,
  label: timesPerWeekLabel(value),
}))

/** A day is trained either on a weekday or a number of times a week; the other field is null. */
export interface DaySchedule {
  /** From 0 (Sunday) to 6. */
  dayOfWeek: number | null
  /** 1 to 7. */
  timesPerWeek: number | null
}

/** Null counts as Weekdays. */
interface HasScheduleMode {
  scheduleModeId: ScheduleMode | null
}

interface Schedule extends HasScheduleMode {
  trainingDays: readonly (DaySchedule & { id: string })[]
}

/** An unreadable or missing number of sessions counts as one. */
export function clampTimesPerWeek(times: unknown): number {
  // NaN has to be caught here, because `Math.min` and `Math.max` would pass it on into sums and
  // texts.
  if (typeof times !== 'number' || !Number.isFinite(times)) return 1
  return Math.min(7, Math.max(1, Math.round(times)))
}

export function isFrequencySchedule(program: HasScheduleMode | null | undefined): boolean {
  return program?.scheduleModeId === ScheduleMode.Frequency
}

export function countSessionsPerWeek(program: Schedule | null | undefined): number {
  if (!program) return 0
  if (!isFrequencySchedule(program)) return program.trainingDays.length
  return program.trainingDays.reduce((sum, day) => sum + clampTimesPerWeek(day.timesPerWeek), 0)
}

/** The number of sessions in all weeks of the program. */
export function countPlannedSessions(program: Schedule & { duration: { weeks: number } }): number {
  return program.duration.weeks * countSessionsPerWeek(program)
}

/** Whole percents of the planned sessions; 0 when none are planned. */
export function completionPercentage(completedSessions: number, plannedSessions: number): number {
  // The result isn't capped: 30 sessions of 24 planned give 125.
  return plannedSessions > 0 ? Math.round((completedSessions / plannedSessions) * 100) : 0
}

export function formatTimesPerWeek(times: number | null | undefined): string {
  return timesPerWeekLabel(clampTimesPerWeek(times))
}

/**
 * Goes by the day alone: a weekday wins even if `timesPerWeek` is set too.
 */
export function formatDaySchedule(day: DaySchedule): string {
  if (day.dayOfWeek === null) return formatTimesPerWeek(day.timesPerWeek)
  return WEEKDAY_LABELS[day.dayOfWeek] ?? 'День недели'
}

/**
 * Here the program's mode decides which field is read, so a value left in the other field is
 * ignored.
 */
export function formatDayScheduleForMode(day: DaySchedule, isFrequency: boolean): string {
  if (isFrequency) return formatTimesPerWeek(day.timesPerWeek)
  return day.dayOfWeek === null ? 'День недели' : (WEEKDAY_LABELS[day.dayOfWeek] ?? '')
}

interface PlannedSessions {
  trainingDayCount: number
  plannedSessionCount?: number | null
}

export function plannedSessionsPerWeek(template: PlannedSessions): number {
  // A planned count of 0 is kept; only null or a missing count falls back to the number of days.
  return template.plannedSessionCount ?? template.trainingDayCount
}

export function formatSessionsPerWeek(template: PlannedSessions): string {
  const sessions = plannedSessionsPerWeek(template)
  return `${formatPluralCount(sessions, 'тренировка', 'тренировки', 'тренировок')}/нед.`
}

/**
 * Returns a new object and leaves the given day unchanged.
 */
export function toFrequencySchedule(day: DaySchedule): DaySchedule {
  return { dayOfWeek: null, timesPerWeek: clampTimesPerWeek(day.timesPerWeek) }
}

/** The weekday proposed for the day at a position, which counts from 1. */
export function defaultWeekdayForDay(position: number): number {
  // Position 9 gives index 8 % 7 = 1, Tuesday. Positions below 1 can miss the list, as 0 does with
  // index -1, and then get Monday.
  return WEEKDAY_OPTIONS[(position - 1) % 7]?.value ?? 1
}

/**
 * Places count all days, including those that have a weekday, so two days can share one: if the
 * first is set to Tuesday and the second is unset, both get 2.
 */
export function buildWeekdaysByDayId(program: Schedule): Record<string, number> {
  return Object.fromEntries(
    program.trainingDays.map((day, index) => [
      day.id,
      day.dayOfWeek ?? defaultWeekdayForDay(index + 1),
    ]),
  )
}
