/*
 * Fills a client's program through the service, as data for a measurement. It finds the client,
 * deletes the programs found there, creates a new one, then adds the days and the exercises of
 * each. The requests run one after another, because the later paths contain ids from the earlier
 * answers.
 */
import type { Exercise, ExercisePage } from '@/domain/exercise'
import { defaultPrescriptionForType } from '@/domain/prescription'
import type { ProgramSummary } from '@/domain/program'

import { findClient, readBody } from '../../journeys/support/answers'
import type { Session } from '../../journeys/support/session'

interface Fullness {
  /** The names of the training days. */
  days: string[]
  /** From 0 for Sunday to 6 for Saturday. */
  dayOfWeek: number
  startDate: string
  exercises: number
  sets: number
}

/** Replaces a client's programs by one of the largest usual size. */
export async function fillProgram(
  trainer: Session,
  searchTerm: string,
  { days, dayOfWeek, startDate, exercises, sets }: Fullness,
): Promise<{ clientId: string; programId: string }> {
  const clientId = await findClient(trainer, { searchTerm })
  const former = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  for (const { id } of former) await trainer.delete(`programs/${id}`)
  const program = { clientId, name: 'Полная', splitId: 1, startDate, weeks: 4 }
  const programId = await readBody<string>(trainer.post('programs/from-scratch', program))
  const { items } = await readBody<ExercisePage<Exercise>>(
    trainer.get(`exercises?pageSize=${exercises}&exerciseTypeId=1`),
  )
  const targets = { ...defaultPrescriptionForType(1), weight: 60, rpe: 8, rir: 2 }
  // Set numbers start from 1. The list has as many items as the sets field sent with it, so the
  // two agree.
  const individualSetPrescriptions = Array.from({ length: sets }, (_, index) => ({
    ...targets,
    setNumber: index + 1,
  }))
  const work = { ...targets, sets, intensityTechniqueId: 0, individualSetPrescriptions }
  for (const name of days) {
    const day = { name, dayOfWeek, timesPerWeek: null }
    const dayId = await readBody<string>(trainer.post(`programs/${programId}/days`, day))
    for (let number = 0; number < exercises; number += 1) {
      // Starts over when the service returns fewer exercises than asked for: with 15 of them,
      // number 17 takes the third.
      const exerciseId = items[number % items.length]?.id
      const path = `programs/${programId}/days/${dayId}/exercises`
      await readBody(trainer.post(path, { ...work, exerciseId }))
    }
  }
  return { clientId, programId }
}
