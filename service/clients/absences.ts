import { addDays, daysBetween } from '../dates'
import type { Absence, ClientRow } from '../people'

export type Absent = Pick<ClientRow, 'absences'>

/** Days on which nothing is expected of the client, and nothing counts as missed. */
export const wasAwayOn = ({ absences = [] }: Absent, date: string): boolean =>
  absences.some(({ from, until = date }) => from <= date && date <= until)

/** The days after a date, up to and including another one, on which the client wasn't away. */
export function countPresentDays(client: Absent, after: string, until: string): number {
  const days = Array.from({ length: Math.max(0, daysBetween(after, until)) }, (_, index) =>
    addDays(after, index + 1),
  )
  return days.filter((date) => !wasAwayOn(client, date)).length
}

export function beginAbsence({ absences = [] }: Absent, today: string): Absence[] {
  const isAway = absences.some(({ until }) => until === undefined)
  return isAway ? absences : [...absences, { from: today }]
}

/** Today counts again: the client is back. */
export function endAbsence({ absences = [] }: Absent, today: string): Absence[] {
  const until = addDays(today, -1)
  return absences
    .map((absence) => (absence.until === undefined ? { ...absence, until } : absence))
    .filter(({ from, until: last }) => last !== undefined && from <= last)
}
