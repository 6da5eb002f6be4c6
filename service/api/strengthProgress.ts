/*
 * Answers a trainer with the strength progress of the client of theirs that the query names.
 */
import { strengthProgress } from '../data/strengthProgress'
import { createRoutes } from './http'
import { queriedClient } from './ownClient'

export const routes = createRoutes()

routes.get('/strength-progress', (context) => {
  const client = queriedClient(context)
  return context.json(strengthProgress(client.id, context.req.query('exerciseId')))
})
