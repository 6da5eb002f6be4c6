import * as z from 'zod'

import type { BodyWeightEntry } from '@/domain/progress'

import { createRoutes, readBody } from '../api/http'
import { reachableClient, queriedClient } from '../api/ownClient'
import { clientToday } from '../api/request'
import { date, refuseFuture, weight } from './figures'
import { bodyWeights, datedRowsOf, recordWeight } from './progress'
import { weightMovingAverage, weightTrend } from './weightTrend'

const weighing = z.object({ clientId: z.string(), weight, recordedDate: date })

export const routes = createRoutes()

routes.get('/body-weights', (context) => {
  const weighings = datedRowsOf(bodyWeights, queriedClient(context).id)
  const answer: BodyWeightEntry[] = weighings.map(({ id, weight, recordedDate, createdOnUtc }) => ({
    id,
    weight,
    recordedDate,
    createdOnUtc,
  }))
  return context.json(answer)
})

for (const [path, workOut] of [
  ['trend', weightTrend],
  ['moving-average', weightMovingAverage],
] as const) {
  routes.get(`/body-weights/${path}`, (context) => {
    const client = queriedClient(context)
    const figure = workOut(datedRowsOf(bodyWeights, client.id), clientToday(context, client))
    return figure ? context.json(figure) : context.body(null, 204)
  })
}

routes.post('/body-weights', async (context) => {
  const { clientId, weight, recordedDate } = await readBody(context, weighing)
  const client = reachableClient(context, clientId)
  refuseFuture(recordedDate, clientToday(context, client))
  recordWeight(client.id, recordedDate, weight)
  return context.body(null, 204)
})
