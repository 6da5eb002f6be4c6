/*
 * Serves and records body weights. The list and the trend get one route for each entry of viewers,
 * and recording one's own weight gets one for each entry of recorders, so the handlers differ only
 * in how they find the person. The moving average and a weighing entered for a client have a
 * single route each, outside the loops.
 */
import * as z from 'zod'

import type { BodyWeightEntry } from '@/domain/progress'

import { createRoutes, readBody } from '../api/http'
import { queriedClient, reachableClient } from '../api/ownClient'
import { clientToday } from '../api/request'
import { date, refuseFuture, weight } from './figures'
import { bodyWeights, datedRowsOf, recordWeight } from './progress'
import { recorders, viewers } from './viewers'
import { weightMovingAverage, weightTrend } from './weightTrend'

/**
 * Unknown fields are refused, so a clientId is accepted only by the schema below.
 */
const ownWeighing = z.strictObject({ weight, recordedDate: date })
const weighing = ownWeighing.extend({ clientId: z.string() })

export const routes = createRoutes()

for (const { prefix, personOf } of viewers) {
  routes.get(`${prefix}/body-weights`, (context) => {
    const weighings = datedRowsOf(bodyWeights, personOf(context).id)
    // Copies the fields one by one, so that the row's other columns stay out of the answer.
    const answer: BodyWeightEntry[] = weighings.map(
      ({ id, weight, recordedDate, createdOnUtc }) => ({ id, weight, recordedDate, createdOnUtc }),
    )
    return context.json(answer)
  })

  routes.get(`${prefix}/body-weights/trend`, (context) => {
    const { id, today } = personOf(context)
    const trend = weightTrend(datedRowsOf(bodyWeights, id), today)
    // Too short a span of weighings is no error: the answer is 204 without a body.
    return trend ? context.json(trend) : context.body(null, 204)
  })
}

routes.get('/body-weights/moving-average', (context) => {
  const client = queriedClient(context)
  const weighings = datedRowsOf(bodyWeights, client.id)
  const average = weightMovingAverage(weighings, clientToday(context, client))
  return average ? context.json(average) : context.body(null, 204)
})

routes.post('/body-weights', async (context) => {
  const { clientId, weight, recordedDate } = await readBody(context, weighing)
  // The id comes from the body, so it has to pass this check before anything is recorded.
  const client = reachableClient(context, clientId)
  refuseFuture(recordedDate)
  recordWeight(client.id, recordedDate, weight)
  return context.body(null, 204)
})

for (const { prefix, recorderOf } of recorders) {
  routes.post(`${prefix}/body-weights`, async (context) => {
    const { id } = recorderOf(context)
    const { weight, recordedDate } = await readBody(context, ownWeighing)
    refuseFuture(recordedDate)
    recordWeight(id, recordedDate, weight)
    return context.body(null, 204)
  })
}
