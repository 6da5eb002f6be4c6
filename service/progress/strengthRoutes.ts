/*
 * Serves one client's strength chart; without an exerciseId in the query, strengthProgress chooses
 * the exercise.
 */
import { createRoutes } from '../api/http'
import { queriedClient } from '../api/ownClient'
import { strengthProgress } from './strength'

export const routes = createRoutes()

routes.get('/strength-progress', (context) => {
  const client = queriedClient(context)
  return context.json(strengthProgress(client.id, context.req.query('exerciseId')))
})
