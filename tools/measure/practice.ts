/*
 * Gives a trainer new clients with a training history, by copying one client's active program to
 * each of them and recording workouts in it. The requests run one after another because they build
 * on each other: the copy yields the program's id, which activating and recording then need.
 */
import type { AssignedProgram, ProgramSummary } from '@/domain/program'

import { addClients } from '../../journeys/support/addClients'
import { findClient, readBody } from '../../journeys/support/answers'
import type { Session } from '../../journeys/support/session'
import { addDays } from '../../service/dates'

const WEEKS = 4

async function findProgram(trainer: Session, searchTerm: string): Promise<ProgramSummary> {
  const clientId = await findClient(trainer, { searchTerm })
  const programs = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  const active = programs.find(({ status }) => status === 'Active')
  // Stops before any client is added, since there would be nothing to copy.
  if (!active) throw new Error(`${searchTerm} has no program`)
  return active
}

/** Records the training days in turn as planned, one on each date. */
async function record(trainer: Session, programId: string, dates: string[]): Promise<void> {
  const { trainingDays } = await readBody<AssignedProgram>(trainer.get(`programs/${programId}`))
  for (const [index, recordedDate] of dates.entries()) {
    // Starts again with the first day when the dates outnumber the days: three days and four dates
    // give days 0, 1, 2, 0. Without training days, `day` is undefined and nothing is recorded.
    const day = trainingDays[index % trainingDays.length]
    for (const { id: exerciseEntryId } of day?.exercises ?? []) {
      const exercise = { programId, trainingDayId: day?.id, exerciseEntryId, recordedDate }
      const result = { ...exercise, isDeload: false, deloadReasonId: null }
      await readBody(trainer.post('workout-results/complete-from-prescription', result))
    }
  }
}

/**
 * Counts back from today's date in UTC, which can differ from the local date around midnight.
 */
const daysAgo = (days: number): string => addDays(new Date().toISOString().slice(0, 10), -days)

interface Practice {
  count: number
  /** A client whose program the others get. */
  model?: string
  /** How many days ago the client with this number has trained. By default once a week, and last a week ago. */
  trained?: (index: number) => number[]
}

export async function addPractice(
  trainer: Session,
  { count, model = 'Ковалёва', trained = () => [28, 21, 14, 7] }: Practice,
): Promise<void> {
  const { id: sourceProgramId, name } = await findProgram(trainer, model)
  // The copy starts 28 days ago and is planned for eight weeks, so today is in its middle. The
  // first default training falls on the start date itself.
  const startDate = daysAgo(7 * WEEKS)
  for (const [index, targetClientId] of (await addClients(trainer, count)).entries()) {
    const copy = { sourceProgramId, targetClientId, name, startDate, weeks: 2 * WEEKS }
    const programId = await readBody<string>(trainer.post('programs/copy-from-program', copy))
    await trainer.post(`programs/${programId}/activate`)
    // The order of the numbers decides which training day each date gets; the default runs from
    // the oldest date to the latest.
    await record(trainer, programId, trained(index).map(daysAgo))
  }
}
