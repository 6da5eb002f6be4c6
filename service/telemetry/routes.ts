import { createRoutes, readBody } from '../api/http'
import { errorReport, marketingEvent, operationalEvent } from './schemas'

/** Error reports and usage events are checked, but not stored. Tests read them in the request log. */
export const publicRoutes = createRoutes()

for (const [path, schema] of [
  ['/frontend-errors', errorReport],
  ['/client-operational-events', operationalEvent],
  ['/marketing/events', marketingEvent],
] as const) {
  publicRoutes.post(path, async (context) => {
    await readBody(context, schema)
    return context.body(null, 204)
  })
}
