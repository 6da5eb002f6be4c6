import { clampTimesPerWeek } from './schedule'
import type { WorkoutResult } from './workout'

interface PlannedDay {
  id: string
  order: number
  timesPerWeek: number | null
}

/** One day trained on one date. */
export interface RecordedSession {
  dayId: string
  recordedDate: string
  createdOnUtc: string
}

export interface DayResults {
  dayId: string
  results: readonly Pick<WorkoutResult, 'recordedDate' | 'createdOnUtc'>[]
}

export interface NextTrainingDay<Day> {
  day: Day | null
  /** The next day starts the program's cycle of sessions again. */
  isNewRound: boolean
  lastRecordedDate: string | null
}

/** The cycle of a program: every day once, then again those that are trained more often. */
export function expandSessionSequence<Day extends PlannedDay>(days: readonly Day[]): Day[] {
  const rounds = Math.max(0, ...days.map((day) => clampTimesPerWeek(day.timesPerWeek)))
  return Array.from({ length: rounds }, (_, round) =>
    days.filter((day) => clampTimesPerWeek(day.timesPerWeek) > round),
  ).flat()
}

export function collectRecordedSessions(
  resultsByDay: readonly DayResults[],
  dayIds: readonly string[],
): RecordedSession[] {
  const sessions = new Map<string, RecordedSession>()
  for (const { dayId, results } of resultsByDay) {
    if (!dayIds.includes(dayId)) continue
    for (const { recordedDate, createdOnUtc } of results) {
      const key = `${recordedDate} ${dayId}`
      const known = sessions.get(key)
      if (!known || createdOnUtc > known.createdOnUtc) {
        sessions.set(key, { dayId, recordedDate, createdOnUtc })
      }
    }
  }
  return [...sessions.values()].sort(
    (a, b) =>
      compareTexts(a.recordedDate, b.recordedDate) || compareTexts(a.createdOnUtc, b.createdOnUtc),
  )
}

function compareTexts(a: string, b: string): number {
  return a < b ? -1 : a > b ? 1 : 0
}

/** The number of steps from `position` to the day's next place in the cycle; -1 if it has none. */
export function distanceToNextSession(
  sequence: readonly { id: string }[],
  position: number,
  dayId: string,
): number {
  return sequence.findIndex(
    (_, distance) => sequence[(position + distance) % sequence.length]?.id === dayId,
  )
}

/**
 * After each recorded session, the day that follows it in the cycle is next; days passed over count as
 * skipped.
 */
export function computeNextTrainingDay<Day extends PlannedDay>(
  days: readonly Day[],
  resultsByDay: readonly DayResults[],
): NextTrainingDay<Day> {
  const sequence = expandSessionSequence(days.toSorted((a, b) => a.order - b.order))
  const sessions = collectRecordedSessions(
    resultsByDay,
    days.map((day) => day.id),
  )
  let position = 0
  for (const { dayId } of sessions) {
    position += distanceToNextSession(sequence, position, dayId) + 1
  }
  const slot = sequence.length > 0 ? position % sequence.length : 0
  return {
    day: sequence[slot] ?? null,
    isNewRound: position > 0 && slot === 0,
    lastRecordedDate: sessions.at(-1)?.recordedDate ?? null,
  }
}
