/*
 * Tells the signed-in trainer the status of their demo client and creates that client on request,
 * dated by today in the caller's time zone.
 */
import { createDemoClient, demoStatus } from '../data/demo'
import { createRoutes } from './http'
import { signedInTrainer } from './people'
import { callerToday } from './request'

export const routes = createRoutes()

routes.get('/trainers/me/demo', (context) => context.json(demoStatus(signedInTrainer(context).id)))

routes.post('/trainers/me/demo/recreate', (context) => {
  createDemoClient(signedInTrainer(context), callerToday(context))
  return context.body(null, 204)
})
