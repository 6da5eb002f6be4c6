import { countSessionsPerWeek, isFrequencySchedule } from '@/domain/schedule'
import {
  emptySet,
  type DeloadReason,
  type ExerciseSource,
  type RecordedSet,
  type WorkoutFeedback,
  type WorkoutResult,
  type WorkoutResultStatus,
} from '@/domain/workout'

import { wasAwayOn, type Absent } from '../clients/absences'
import { addDays, daysBetween, weekdayOf } from '../dates'
import { scheduleOn, type Scheduled } from '../programs/pastPlans'
import type { ProgramRow } from '../programs/plan'

/** A set without the fields that are null. */
export type StoredSet = Partial<RecordedSet> & Pick<RecordedSet, 'setNumber'>

/** A result without the fields that most results don't use. */
export interface ResultRow {
  id: string
  programId: string
  trainingDayId: string
  exerciseEntryId: string
  /** The exercise that was done. */
  exerciseId: string
  recordedDate: string
  recordedBy: string
  status: WorkoutResultStatus
  sets: StoredSet[]
  createdOnUtc: string
  modifiedOnUtc?: string
  note?: string
  /** The trainer's feedback. Its media are storage keys. */
  feedback?: WorkoutFeedback
  answeredOnUtc?: string
  isDeload?: true
  deloadReasonId?: DeloadReason
  attachments?: { id: string; storageKey: string; setNumber: number | null }[]
  substitutionReason?: string
  /** Set if the client chose the replacement without approval. */
  adHocSource?: ExerciseSource
  /** The id of the queued write that brought the content. Newer versions of that write are accepted. */
  operationId?: string
}

export const fillSet = (set: StoredSet): RecordedSet => ({ ...emptySet(set.setNumber), ...set })

export function isDone({ status }: Pick<WorkoutResult, 'status'>): boolean {
  return status !== 'Skipped'
}

type Recorded = Pick<ResultRow, 'trainingDayId' | 'recordedDate' | 'status'>

/** A training day counts once for each date on which at least one of its exercises was done. */
export function listCompletedSessions(results: readonly Recorded[]): string[] {
  const sessions = new Map(
    results
      .filter(isDone)
      .map(({ trainingDayId, recordedDate }) => [`${trainingDayId} ${recordedDate}`, recordedDate]),
  )
  return [...sessions.values()]
}

export const countCompletedSessions = (results: readonly Recorded[]): number =>
  listCompletedSessions(results).length

/** A plan by frequency spreads the sessions of a week evenly over its days. */
function countSessionsOn(program: Scheduled, date: string): number {
  const schedule = scheduleOn(program, date)
  if (isFrequencySchedule(schedule)) return countSessionsPerWeek(schedule) / 7
  return schedule.trainingDays.filter(({ dayOfWeek }) => dayOfWeek === weekdayOf(date)).length
}

/** How many sessions a program plans between two dates, both included, but for days away. */
export function countPlannedSessions(
  program: Scheduled & Pick<ProgramRow, 'duration'>,
  from: string,
  to: string,
  client: Absent = {},
): number {
  const first = from > program.duration.startDate ? from : program.duration.startDate
  const last = to < program.duration.endDate ? to : program.duration.endDate
  const dayCount = Math.max(0, daysBetween(first, last) + 1)
  const dates = Array.from({ length: dayCount }, (_, day) => addDays(first, day))
  return Math.round(
    dates
      .filter((date) => !wasAwayOn(client, date))
      .reduce((sum, date) => sum + countSessionsOn(program, date), 0),
  )
}

/** The number of sessions due since a date. Today counts only after a workout. */
export function countDueSessions(
  program: Parameters<typeof countPlannedSessions>[0],
  results: readonly Pick<ResultRow, 'recordedDate' | 'status'>[],
  from: string,
  today: string,
  client?: Absent,
): number {
  const hasTrained = results.some((result) => result.recordedDate === today && isDone(result))
  return countPlannedSessions(program, from, hasTrained ? today : addDays(today, -1), client)
}

const RECORDS = [
  ['isMaxWeightPr', 'weight'],
  ['isMaxRepsPr', 'reps'],
  ['isLongestDurationPr', 'durationSeconds'],
  ['isLongestDistancePr', 'distanceMeters'],
  ['isMaxHoldPr', 'holdSeconds'],
] as const

const MARKS: ReadonlySet<string> = new Set(RECORDS.map(([mark]) => mark))

/** Compares without the marks of personal records, which depend on other results. */
export function isSameResult(one: ResultRow, other: ResultRow): boolean {
  const write = (result: ResultRow): string =>
    JSON.stringify(result, (key, value: unknown) => (MARKS.has(key) ? undefined : value))
  return write(one) === write(other)
}

/** The best value of each kind so far. */
export type Bests = Partial<Record<(typeof RECORDS)[number][1], number>>

/** Marks sets that exceed all earlier ones of the exercise. The first session has no records. */
export function markRecords(
  sets: readonly StoredSet[],
  earlier: Bests,
): { sets: StoredSet[]; bests: Bests } {
  const bests = { ...earlier }
  const marked = sets.map((set) => ({ ...set }))
  for (const [flag, field] of RECORDS) {
    const best = Math.max(0, ...sets.map((set) => set[field] ?? 0))
    if (best <= (earlier[field] ?? 0)) continue
    bests[field] = best
    const champion = marked.find((set) => set[field] === best)
    if (champion && earlier[field] !== undefined) champion[flag] = true
  }
  return { sets: marked, bests }
}
