/*
 * Lets a signed-in trainer query and recreate their demo client; recreating answers without a
 * body, so the state is read with the GET route.
 */
import { createRoutes } from '../api/http'
import { signedInTrainer } from '../api/people'
import { callerToday } from '../api/request'
import { createDemoClient, demoStatus } from './demo'

export const routes = createRoutes()

routes.get('/trainers/me/demo', (context) => context.json(demoStatus(signedInTrainer(context).id)))

routes.post('/trainers/me/demo/recreate', (context) => {
  createDemoClient(signedInTrainer(context), callerToday(context))
  return context.body(null, 204)
})
