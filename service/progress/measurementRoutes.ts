/*
 * Lists, records and deletes body measurements. Trainers name a client in the body or query or
 * through the stored row, while the prefixed routes take the person from viewers or recorders.
 * Both ways of recording validate the body, refuse future days and end in recordMeasurements,
 * which decides whether values of one day are merged.
 */
import * as z from 'zod'

import { MEASUREMENT_LABELS, type MeasurementsEntry } from '@/domain/progress'

import { createRoutes, found, readBody } from '../api/http'
import { queriedClient, reachableClient, sendingClient } from '../api/ownClient'
import { date, girth, refuseFuture } from './figures'
import { datedRowsOf, measurements, recordMeasurements } from './progress'
import { recorders, viewers } from './viewers'

const ownMeasuring = z.strictObject({
  recordedDate: date,
  entries: z.array(girth).min(1, 'Введите хотя бы один замер'),
})
/**
 * The schema is strict, so a clientId is accepted here but refused by ownMeasuring, whose routes
 * find the person themselves.
 */
const measuring = ownMeasuring.extend({ clientId: z.string() })

/** The measurements of a client or trainer, newest first. */
function measurementsOf(clientId: string): MeasurementsEntry[] {
  // datedRowsOf sorts the oldest first, so the order is turned round; the latest route relies on
  // this and takes the first element.
  return datedRowsOf(measurements, clientId)
    .toReversed()
    .map(({ id, recordedDate, entries }) => ({
      id,
      recordedDate,
      entries: entries.map((entry) => ({
        ...entry,
        measurementPointName: MEASUREMENT_LABELS[entry.measurementPointId] ?? '',
      })),
    }))
}

export const routes = createRoutes()

for (const { prefix, personOf } of viewers) {
  routes.get(`${prefix}/measurements`, (context) =>
    context.json(measurementsOf(personOf(context).id)),
  )
}

routes.get('/measurements/latest', (context) => {
  const [latest] = measurementsOf(queriedClient(context).id)
  // Having no measurements yet is a normal state and gives an empty 204, not an error.
  return latest ? context.json(latest) : context.body(null, 204)
})

routes.post('/measurements', async (context) => {
  const { clientId, recordedDate, entries } = await readBody(context, measuring)
  const client = reachableClient(context, clientId)
  refuseFuture(recordedDate)
  recordMeasurements(client.id, recordedDate, entries)
  return context.body(null, 204)
})

routes.delete('/measurements/:id', (context) => {
  const { id, clientId } = found(measurements.get(context.req.param('id')), 'Замер')
  // The path names only the measurement, so the client comes from its row. This call must stay
  // before the removal, so that a refusal leaves the row in place.
  reachableClient(context, clientId)
  measurements.remove(id)
  return context.body(null, 204)
})

for (const { prefix, recorderOf } of recorders) {
  routes.post(`${prefix}/measurements`, async (context) => {
    const { id } = recorderOf(context)
    const { recordedDate, entries } = await readBody(context, ownMeasuring)
    refuseFuture(recordedDate)
    recordMeasurements(id, recordedDate, entries)
    return context.body(null, 204)
  })
}

routes.delete('/my/measurements/:id', (context) => {
  const client = sendingClient(context)
  const row = measurements.get(context.req.param('id'))
  // Another client's row is turned into undefined, so it gets the same answer as an id that
  // doesn't exist.
  measurements.remove(found(row?.clientId === client.id ? row : undefined, 'Замер').id)
  return context.body(null, 204)
})
