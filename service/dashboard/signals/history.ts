import { ExerciseType } from '@/domain/exercise'

import { checkIns, type CheckInRow } from '../../checkIns/checkIns'
import { exercises } from '../../exercises/library'
import { DayTypes } from '../../nutrition/dayTypes'
import type { DayRow } from '../../nutrition/diary'
import { describeFoodDays, diariesByOwner, type FoodDay } from '../../nutrition/foodDays'
import { targetsOf } from '../../nutrition/targets'
import type { ClientRow } from '../../people'
import type { ProgramRow } from '../../programs/plan'
import { programs } from '../../programs/programs'
import { bodyWeights, datedRowsOf, photos } from '../../progress/progress'
import { resultsByProgram } from '../../workouts/results'
import {
  isDone,
  listCompletedSessions,
  type ResultRow,
  type StoredSet,
} from '../../workouts/sessions'

/** The heaviest working set of one exercise on one day. */
export interface Lift extends Pick<StoredSet, 'rpe'> {
  date: string
  weight: number
  reps: number
}

interface FollowedProgram extends ProgramRow {
  /** The next program began before this one's end. */
  wasReplaced: boolean
}

/** A client's records, each list in chronological order. */
export interface ClientHistory {
  client: ClientRow
  /** Each program ends at the latest when the next one begins. */
  programs: FollowedProgram[]
  workoutDates: string[]
  /** The date of each completed training day; some dates have several. */
  sessions: string[]
  skips: { exerciseId: string; date: string }[]
  /** The heaviest set of each workout by exercise id, without deload workouts. */
  lifts: Map<string, Lift[]>
  weighings: { recordedDate: string; weight: number }[]
  sentCheckIns: (CheckInRow & { submittedOnUtc: string })[]
  photoDates: string[]
  /** Days on which the food diary was filled in. */
  foodDays: FoodDay[]
  /** Whether the client had nutrition targets on the day. */
  hasTargetOn: (day: string) => boolean
}

/** Records of all clients, read once for a whole list of clients. */
export interface Records {
  results: ReadonlyMap<string, ResultRow[]>
  diaries: ReadonlyMap<string, DayRow[]>
}

export const readRecords = (): Records => ({
  results: resultsByProgram(),
  diaries: diariesByOwner(),
})

const dayBefore = (a: string, b: string): number => a.localeCompare(b)

function followedPrograms(clientId: string): FollowedProgram[] {
  const followed = programs
    .filter((program) => program.clientId === clientId && program.status !== 'Draft')
    .sort((a, b) => dayBefore(a.duration.startDate, b.duration.startDate))
  return followed.map((program, index) => {
    const next = followed[index + 1]?.duration.startDate
    if (!next || next > program.duration.endDate) return { ...program, wasReplaced: false }
    return { ...program, duration: { ...program.duration, endDate: next }, wasReplaced: true }
  })
}

function heaviestSet({ recordedDate, sets }: ResultRow): Lift | undefined {
  return sets
    .flatMap(({ weight, reps, rpe }): Lift[] =>
      weight && reps ? [{ date: recordedDate, weight, reps, ...(rpe && { rpe }) }] : [],
    )
    .sort((a, b) => b.weight - a.weight || b.reps - a.reps)[0]
}

function liftsOf(results: readonly ResultRow[]): Map<string, Lift[]> {
  const lifts = new Map<string, Lift[]>()
  for (const result of results) {
    const isStrength = exercises.get(result.exerciseId)?.exerciseTypeId === ExerciseType.Strength
    const lift = isStrength && !result.isDeload ? heaviestSet(result) : undefined
    if (lift) lifts.set(result.exerciseId, [...(lifts.get(result.exerciseId) ?? []), lift])
  }
  return lifts
}

export function readHistory(client: ClientRow, records: Records): ClientHistory {
  const followed = followedPrograms(client.id)
  const results = followed
    .flatMap(({ id }) => records.results.get(id) ?? [])
    .sort((a, b) => dayBefore(a.recordedDate, b.recordedDate))
  const done = results.filter(isDone).map(({ recordedDate }) => recordedDate)
  const workoutDates = [...new Set(done)]
  const targets = targetsOf(client.id)
  const dayTypes = new DayTypes({ programs: followed, workoutDates })
  return {
    client,
    programs: followed,
    workoutDates,
    sessions: listCompletedSessions(results),
    skips: results
      .filter((result) => !isDone(result))
      .map(({ exerciseId, recordedDate }) => ({ exerciseId, date: recordedDate })),
    lifts: liftsOf(results),
    weighings: datedRowsOf(bodyWeights, client.id),
    sentCheckIns: checkIns
      .filter(({ clientId }) => clientId === client.id)
      .flatMap((row) =>
        row.submittedOnUtc ? [{ ...row, submittedOnUtc: row.submittedOnUtc }] : [],
      )
      .sort((a, b) => dayBefore(a.submittedOnUtc, b.submittedOnUtc)),
    photoDates: photos
      .filter(({ clientId }) => clientId === client.id)
      .map(({ photoDate }) => photoDate)
      .sort(),
    foodDays: describeFoodDays(records.diaries.get(client.id) ?? [], targets, dayTypes),
    hasTargetOn: (day) => targets.some(({ effectiveFrom }) => effectiveFrom <= day),
  }
}
