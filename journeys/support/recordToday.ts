/*
 * Signs in as the client, looks up the active program, loads it by its id and posts two sets for
 * the first exercise of its first training day. The program, day and exercise name are returned,
 * so a caller can find what was recorded.
 */
import type { APIRequestContext } from '@playwright/test'

import type { AssignedProgram } from '@/domain/program'
import { emptySet } from '@/domain/workout'

import { readBody } from './answers'
import { Session } from './session'

export const CLIENT = 'client@palvano.test'

/** Records the program's first exercise with a new personal record. */
export async function recordToday(request: APIRequestContext) {
  const client = await Session.start(request, CLIENT)
  const programs = await readBody<AssignedProgram[]>(client.get('my/program'))
  const active = programs.find(({ status }) => status === 'Active')
  const program = await readBody<AssignedProgram>(client.get(`my/program/${active?.id}`))
  const [day] = program.trainingDays
  const [exercise] = day?.exercises ?? []
  if (!day || !exercise) throw new Error('The program is empty')
  // The `sv` locale writes dates as year-month-day, and the Moscow time zone decides the day: at
  // 22:30 UTC on 1 May the recorded date is 2 May.
  await readBody(
    client.post('my/workout-results', {
      programId: program.id,
      trainingDayId: day.id,
      exerciseEntryId: exercise.id,
      recordedDate: new Date().toLocaleDateString('sv', { timeZone: 'Europe/Moscow' }),
      status: 1,
      isDeload: false,
      deloadReasonId: null,
      note: 'Пошло легко',
      sets: [
        { ...emptySet(1), weight: 60, reps: 10 },
        { ...emptySet(2), weight: 62.5, reps: 8 },
      ],
    }),
  )
  return { program, day, exerciseName: exercise.exerciseName }
}
