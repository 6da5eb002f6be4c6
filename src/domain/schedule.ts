import { formatPluralCount } from '@/core/format'

import { ScheduleMode, timesPerWeekLabel, WEEKDAY_LABELS, WEEKDAY_OPTIONS } from './enumerations'
import type { DaySchedule, ProgramPlan, TemplateSummary } from './program'

type Schedule = Pick<ProgramPlan, 'scheduleModeId'> & {
  trainingDays: readonly (DaySchedule & { id: string })[]
}

/** An unreadable or missing number of sessions counts as one. */
export function clampTimesPerWeek(times: unknown): number {
  if (typeof times !== 'number' || !Number.isFinite(times)) return 1
  return Math.min(7, Math.max(1, Math.round(times)))
}

export function isFrequencySchedule(
  program: Pick<ProgramPlan, 'scheduleModeId'> | null | undefined,
): boolean {
  return program?.scheduleModeId === ScheduleMode.Frequency
}

export function countSessionsPerWeek(program: Schedule | null | undefined): number {
  if (!program) return 0
  if (!isFrequencySchedule(program)) return program.trainingDays.length
  return program.trainingDays.reduce((sum, day) => sum + clampTimesPerWeek(day.timesPerWeek), 0)
}

/** Whole percents of the planned sessions; 0 when none are planned. */
export function completionPercentage(completedSessions: number, plannedSessions: number): number {
  return plannedSessions > 0 ? Math.round((completedSessions / plannedSessions) * 100) : 0
}

export function formatTimesPerWeek(times: number | null | undefined): string {
  return timesPerWeekLabel(clampTimesPerWeek(times))
}

export function formatDaySchedule(day: DaySchedule): string {
  if (day.dayOfWeek === null) return formatTimesPerWeek(day.timesPerWeek)
  return WEEKDAY_LABELS[day.dayOfWeek] ?? 'День недели'
}

export function formatDayScheduleForMode(day: DaySchedule, isFrequency: boolean): string {
  if (isFrequency) return formatTimesPerWeek(day.timesPerWeek)
  return day.dayOfWeek === null ? 'День недели' : (WEEKDAY_LABELS[day.dayOfWeek] ?? '')
}

type PlannedSessions = Pick<TemplateSummary, 'plannedSessionCount' | 'trainingDayCount'>

export function plannedSessionsPerWeek(template: PlannedSessions): number {
  return template.plannedSessionCount ?? template.trainingDayCount
}

export function formatSessionsPerWeek(template: PlannedSessions): string {
  const sessions = plannedSessionsPerWeek(template)
  return `${formatPluralCount(sessions, 'тренировка', 'тренировки', 'тренировок')}/нед.`
}

export function toFrequencySchedule(day: DaySchedule): DaySchedule {
  return { dayOfWeek: null, timesPerWeek: clampTimesPerWeek(day.timesPerWeek) }
}

/** The weekday proposed for the day at a position, which counts from 1. */
export function defaultWeekdayForDay(position: number): number {
  return WEEKDAY_OPTIONS[(position - 1) % 7]?.value ?? 1
}

export function buildWeekdaysByDayId(program: Schedule): Record<string, number> {
  return Object.fromEntries(
    program.trainingDays.map((day, index) => [
      day.id,
      day.dayOfWeek ?? defaultWeekdayForDay(index + 1),
    ]),
  )
}
