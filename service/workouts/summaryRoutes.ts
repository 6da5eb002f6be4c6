import type { ClientWorkoutSummary } from '@/domain/workout'

import { createRoutes } from '../api/http'
import { ownClient } from '../api/ownClient'
import { clientToday } from '../api/request'
import { addDays } from '../dates'
import { activeProgramOf } from '../programs/programs'
import { resultsOfProgram } from './results'
import { countCompletedSessions, countPlannedSessions } from './sessions'

/** Of the current program, up to yesterday: the day isn't over yet. */
function summarize(clientId: string, today: string): ClientWorkoutSummary {
  const program = activeProgramOf(clientId, today)
  if (!program) return { completedDays: 0, expectedDays: 0 }
  const completedDays = countCompletedSessions(resultsOfProgram(program.id))
  const planned = countPlannedSessions(program, program.duration.startDate, addDays(today, -1))
  return { completedDays, expectedDays: Math.max(completedDays, planned) }
}

export const routes = createRoutes()

routes.get('/workout-results/client-summary/:clientId', (context) => {
  const client = ownClient(context, context.req.param('clientId'))
  return context.json(summarize(client.id, clientToday(context, client)))
})
