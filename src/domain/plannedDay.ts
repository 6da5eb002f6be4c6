import { addDaysToDate, parseLocalDate, type LocalDate } from '@/core/dates'

import { computeNextTrainingDay, type DayResults } from './nextDay'
import type { ProgramDuration } from './program'
import { countSessionsPerWeek, isFrequencySchedule, type ScheduleMode } from './schedule'
import { isDone, type WorkoutResult } from './workout'

interface Program<Day> {
  scheduleModeId: ScheduleMode | null
  duration: Pick<ProgramDuration, 'startDate' | 'endDate'>
  trainingDays: readonly Day[]
}

interface RecordedDay extends DayResults {
  results: readonly Pick<WorkoutResult, 'recordedDate' | 'createdOnUtc' | 'status'>[]
}

/** Each day counts once for each date of the week on which something was done. */
function countSessionsInWeekOf(date: LocalDate, resultsByDay: readonly RecordedDay[]): number {
  const monday = addDaysToDate(date, -((parseLocalDate(date).getDay() + 6) % 7))
  const ofWeek = resultsByDay.map(({ results }) =>
    results.filter((result) => isDone(result) && result.recordedDate >= monday),
  )
  return ofWeek.reduce(
    (sum, results) => sum + new Set(results.map(({ recordedDate }) => recordedDate)).size,
    0,
  )
}

/**
 * The training day planned for a date: that of the weekday or, in a schedule by frequency, the next one in
 * turn until the week's sessions are done.
 */
export function findPlannedDay<
  Day extends { id: string; order: number; dayOfWeek: number | null; timesPerWeek: number | null },
>(program: Program<Day>, resultsByDay: readonly RecordedDay[], date: LocalDate): Day | null {
  const { trainingDays, duration } = program
  if (date < duration.startDate || date > duration.endDate) return null
  if (!isFrequencySchedule(program)) {
    const weekday = parseLocalDate(date).getDay()
    return trainingDays.find(({ dayOfWeek }) => dayOfWeek === weekday) ?? null
  }
  const isWeekDone = countSessionsInWeekOf(date, resultsByDay) >= countSessionsPerWeek(program)
  return isWeekDone ? null : computeNextTrainingDay(trainingDays, resultsByDay).day
}
