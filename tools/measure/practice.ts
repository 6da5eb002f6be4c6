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
  if (!active) throw new Error(`${searchTerm} has no program`)
  return active
}

/** Records one training day per week as planned. */
async function recordWeeks(trainer: Session, programId: string, startDate: string): Promise<void> {
  const { trainingDays } = await readBody<AssignedProgram>(trainer.get(`programs/${programId}`))
  for (let week = 0; week < WEEKS; week += 1) {
    const day = trainingDays[week % trainingDays.length]
    for (const { id: exerciseEntryId } of day?.exercises ?? []) {
      const exercise = { programId, trainingDayId: day?.id, exerciseEntryId }
      const result = { ...exercise, recordedDate: addDays(startDate, 7 * week) }
      await readBody(trainer.post('workout-results/complete-from-prescription', result))
    }
  }
}

/** Adds `count` clients who have trained for several weeks. */
export async function addPractice(trainer: Session, count: number): Promise<void> {
  const { id: sourceProgramId, name } = await findProgram(trainer, 'Ковалёва')
  const startDate = addDays(new Date().toISOString().slice(0, 10), -7 * WEEKS)
  for (const targetClientId of await addClients(trainer, count)) {
    const copy = { sourceProgramId, targetClientId, name, startDate, weeks: 2 * WEEKS }
    const programId = await readBody<string>(trainer.post('programs/copy-from-program', copy))
    await trainer.post(`programs/${programId}/activate`)
    await recordWeeks(trainer, programId, startDate)
  }
}
