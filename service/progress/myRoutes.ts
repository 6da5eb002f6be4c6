/*
 * Lets clients read their step target and daily steps, and record steps and weight. Writing goes
 * through sendingClient, reading through signedInClient. Both figures are kept once per client and
 * day, so sending a day again replaces its figure.
 */
import * as z from 'zod'

import type { DailyTarget } from '@/domain/progress'

import { createRoutes, found, readBody, readQuery } from '../api/http'
import { sendingClient } from '../api/ownClient'
import { signedInClient } from '../api/people'
import { callerToday } from '../api/request'
import { date, refuseFuture, weight } from './figures'
import { dailySteps, dailyTargets, datedRowsOf, recordSteps, recordWeight } from './progress'

const stepsMessage = 'Число шагов — от 0 до 200000'

const steps = z.object({
  stepsCount: z.number(stepsMessage).min(0, stepsMessage).max(200_000, stepsMessage),
  recordedDate: date,
})

const weighing = z.object({ weight, recordedDate: date })

export const routes = createRoutes()

routes.get('/my/daily-target', (context) => {
  const target = found(dailyTargets.get(signedInClient(context).id), 'Цель по шагам')
  // Only these two fields are sent; the row also carries an id, which is the client's.
  const { targetSteps, trainerComment }: DailyTarget = target
  return context.json({ targetSteps, trainerComment })
})

routes.get('/my/daily-steps', (context) => {
  const client = signedInClient(context)
  const range = z.object({ from: date.optional(), to: date.optional() })
  // Dates are compared as text, so the defaults leave the range open: '2026-04-02' lies between ''
  // and '9999'. Both ends are inclusive.
  const { from = '', to = '9999' } = readQuery(context, range)
  const days = datedRowsOf(dailySteps, client.id)
    .filter(({ recordedDate }) => recordedDate >= from && recordedDate <= to)
    .map(({ id, recordedDate, stepsCount }) => ({ id, recordedDate, stepsCount }))
  return context.json(days)
})

routes.post('/my/daily-steps', async (context) => {
  const client = sendingClient(context)
  const { stepsCount, recordedDate } = await readBody(context, steps)
  refuseFuture(recordedDate, callerToday(context))
  // Fractions pass the schema and are rounded here, so 4999.6 is stored as 5000. Since the limits
  // are whole numbers, rounding can't leave the range.
  return context.json(recordSteps(client.id, recordedDate, Math.round(stepsCount)))
})

routes.post('/my/body-weights', async (context) => {
  const client = sendingClient(context)
  const { weight, recordedDate } = await readBody(context, weighing)
  refuseFuture(recordedDate, callerToday(context))
  recordWeight(client.id, recordedDate, weight)
  return context.body(null, 204)
})
