/*
 * Serves requests about a training day as a whole: reading its results, and starting or ending a
 * deload. The deload handlers are built once per area, so the same code runs with that area's
 * access check and sender. Each handler gets the program through the check before it changes
 * anything.
 */
import * as z from 'zod'

import { createRoutes, found, readBody, readQuery } from '../api/http'
import { fileUrl } from '../api/request'
import { tellOfDeload } from '../notifications/events'
import { ownProgram } from '../programs/routes/plans'
import { date } from '../programs/routes/schemas'
import { refuseFuture } from '../progress/figures'
import { athleteOf, ofClient, ofClients, ownTraining, type Area } from './areas'
import { endDeload, startDeload } from './deloads'
import { describeDayResults } from './results'

/**
 * Names one workout by its day and date. Unknown fields are rejected.
 */
const session = z.strictObject({
  trainingDayId: z.string('Выберите тренировочный день'),
  recordedDate: date,
})
const deload = session.extend({ reasonId: z.literal([1, 2, 3, 4], 'Выберите причину') })

/** Requests about a whole training day. */
export const routes = createRoutes()

routes.get('/programs/:id/days/:dayId/results', (context) => {
  const program = ownProgram(context, context.req.param('id'))
  const dayId = context.req.param('dayId')
  return context.json(describeDayResults(program, dayId, (key) => fileUrl(context, key)))
})

function deloadRoutes({ by, editable }: Pick<Area, 'by' | 'editable'>) {
  const routes = createRoutes()

  routes.post('/:id/deload', async (context) => {
    const program = editable(context, context.req.param('id'))
    const entered = await readBody(context, deload)
    const { trainingDayId, recordedDate, reasonId } = entered
    // A deload can only start on a day that the program still has. Ending one needs no such
    // lookup, since it only removes the matching entry.
    const day = found(
      program.trainingDays.find(({ id }) => id === trainingDayId),
      'Тренировочный день',
    )
    // The result isn't used, so this can stop the request only by throwing and has to come before
    // the deload is stored.
    refuseFuture(recordedDate)
    // Storing also withdraws the notification of a former deload with another reason, so it
    // precedes sending the new one.
    startDeload(program, entered)
    const client = athleteOf(program)
    if (client) tellOfDeload(client, by, { day, date: recordedDate }, reasonId)
    return context.body(null, 204)
  })

  routes.post('/:id/deload/complete', (context) => {
    const program = editable(context, context.req.param('id'))
    endDeload(program, readQuery(context, session))
    return context.body(null, 204)
  })

  return routes
}

routes.route('/programs', deloadRoutes(ofClients))
routes.route('/my/program', deloadRoutes(ofClient))
routes.route('/my-training', deloadRoutes(ownTraining))
