/*
 * Answers a trainer's request for the recent workouts of their clients. It goes through the
 * results by program, drops programs whose client isn't the signed-in trainer's, and merges the
 * sessions of the others into one sorted list.
 */
import * as z from 'zod'

import type { WorkoutFeed } from '@/domain/workoutFeed'

import { createRoutes, readQuery } from '../api/http'
import { signedInTrainer } from '../api/people'
import { callerToday, fileUrl } from '../api/request'
import { addDays } from '../dates'
import { clients } from '../people'
import { programs } from '../programs/programs'
import { listSessions } from './feed'
import { resultsByProgram } from './results'

/**
 * Query values arrive as text, hence the coercion to a number.
 */
const window = z.strictObject({ days: z.coerce.number().int().min(1).max(30).default(7) })

export const routes = createRoutes()

routes.get('/workout-feed', (context) => {
  const trainer = signedInTrainer(context)
  const { days } = readQuery(context, window)
  // This is the last day outside the window, since the comparison below is strict. With 7 days and
  // today being the 10th, it is the 3rd, so the 4th to the 10th are shown.
  const before = addDays(callerToday(context), -days)
  const sessions = [...resultsByProgram()].flatMap(([programId, results]) => {
    const program = programs.get(programId)
    const client = clients.get(program?.clientId ?? '')
    if (!program || client?.trainerId !== trainer.id) return []
    const recent = results.filter(({ recordedDate }) => recordedDate > before)
    return listSessions(client, fileUrl(context, client.avatarKey), program, recent)
  })
  // Sessions of the same date are ordered by their first record, latest first.
  const feed: WorkoutFeed = {
    sessions: sessions
      .sort(
        (a, b) =>
          b.session.recordedDate.localeCompare(a.session.recordedDate) ||
          b.begunAt.localeCompare(a.begunAt),
      )
      .map(({ session }) => session),
  }
  return context.json(feed)
})
