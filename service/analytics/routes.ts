/*
 * Serves the signed-in trainer's figures, with `callerToday` deciding which day their periods are
 * counted from.
 */
import { createRoutes } from '../api/http'
import { signedInTrainer } from '../api/people'
import { callerToday } from '../api/request'
import { summarizePractice } from './summary'

export const routes = createRoutes()

routes.get('/analytics', (context) =>
  context.json(summarizePractice(signedInTrainer(context).id, callerToday(context))),
)
