import type { ClientWorkoutSummary } from '@/domain/workout'

import { createRoutes } from '../api/http'
import { ownClient } from '../api/ownClient'
import { clientToday } from '../api/request'
import { activeProgramOf } from '../programs/programs'
import { resultsOfProgram } from './results'
import { countCompletedSessions, countDueSessions } from './sessions'

/** Counts completed and expected workouts of the current program. */
function summarize(clientId: string, today: string): ClientWorkoutSummary {
  const program = activeProgramOf(clientId, today)
  if (!program) return { completedDays: 0, expectedDays: 0 }
  const results = resultsOfProgram(program.id)
  const completedDays = countCompletedSessions(results)
  const planned = countDueSessions(program, results, program.duration.startDate, today)
  return { completedDays, expectedDays: Math.max(completedDays, planned) }
}

export const routes = createRoutes()

routes.get('/workout-results/client-summary/:clientId', (context) => {
  const client = ownClient(context, context.req.param('clientId'))
  return context.json(summarize(client.id, clientToday(context, client)))
})
