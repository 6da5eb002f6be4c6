/*
 * Answers how many workouts a client has completed and how many were expected by now. The route
 * resolves the client and the client's own date, and summarize counts over the active program from
 * its start.
 */
import type { ClientWorkoutSummary } from '@/domain/workout'

import { createRoutes } from '../api/http'
import { ownClient } from '../api/ownClient'
import { clientToday } from '../api/request'
import type { ClientRow } from '../people'
import { activeProgramOf } from '../programs/programs'
import { resultsOfProgram } from './results'
import { countCompletedSessions, countDueSessions } from './sessions'

/** Counts completed and expected workouts of the current program. */
function summarize(client: ClientRow, today: string): ClientWorkoutSummary {
  const program = activeProgramOf(client.id, today)
  // Without an active program both counts are zero, not an error.
  if (!program) return { completedDays: 0, expectedDays: 0 }
  const results = resultsOfProgram(program.id)
  const completedDays = countCompletedSessions(results)
  const { startDate } = program.duration
  const planned = countDueSessions(program, results, startDate, today, client)
  // Extra workouts raise the expectation, so completed never exceeds expected: 5 done with 4 due
  // gives 5 of 5.
  return { completedDays, expectedDays: Math.max(completedDays, planned) }
}

export const routes = createRoutes()

routes.get('/workout-results/client-summary/:clientId', (context) => {
  const client = ownClient(context, context.req.param('clientId'))
  return context.json(summarize(client, clientToday(context, client)))
})
