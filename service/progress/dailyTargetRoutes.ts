/*
 * Handles a client's daily step target and the step counts they record. Clients read their own
 * target and steps and send new counts; trainers read both and set or remove the target. Trainer
 * routes that read find the client through `ownClient`, those that write through
 * `reachableClient`.
 */
import * as z from 'zod'

import { PROGRESS_LIMITS } from '@/domain/figureLimits'
import type { DailyStepsEntry, DailyTarget } from '@/domain/progress'

import { figure } from '../api/figure'
import { createRoutes, found, readBody, readQuery, type ApiContext } from '../api/http'
import { ownClient, reachableClient, sendingClient } from '../api/ownClient'
import { signedInClient } from '../api/people'
import { date, refuseFuture } from './figures'
import { dailySteps, dailyTargets, datedRowsOf, recordSteps } from './progress'

const steps = z.strictObject({
  stepsCount: figure(PROGRESS_LIMITS.steps),
  recordedDate: date,
})

/**
 * The comment is trimmed before its length is checked, so outer spaces don't count towards the
 * 500. An omitted comment is stored as null.
 */
const target = z.strictObject({
  targetSteps: figure(PROGRESS_LIMITS.targetSteps),
  trainerComment: z
    .string()
    .trim()
    .max(500, 'Комментарий — не больше 500 символов')
    .nullish()
    .transform((comment) => comment ?? null),
})

/**
 * Targets are kept under the client's own id, so a client has at most one.
 */
function targetOf({ id }: { id: string }): DailyTarget {
  const { targetSteps, trainerComment } = found(dailyTargets.get(id), 'Цель по шагам')
  return { targetSteps, trainerComment }
}

export const routes = createRoutes()

routes.get('/my/daily-target', (context) => context.json(targetOf(signedInClient(context))))

routes.get('/clients/:id/daily-target', (context) =>
  context.json(targetOf(ownClient(context, context.req.param('id')))),
)

routes.put('/clients/:id/daily-target', async (context) => {
  const { id } = reachableClient(context, context.req.param('id'))
  dailyTargets.put({ id, ...(await readBody(context, target)) })
  return context.body(null, 204)
})

routes.delete('/clients/:id/daily-target', (context) => {
  dailyTargets.remove(reachableClient(context, context.req.param('id')).id)
  return context.body(null, 204)
})

function listSteps(context: ApiContext, { id }: { id: string }): DailyStepsEntry[] {
  const range = z.strictObject({ from: date.optional(), to: date.optional() })
  // Both ends are inclusive and compared as text. '9999' sorts after any date of an earlier year,
  // so leaving out `to` keeps the range open.
  const { from = '', to = '9999' } = readQuery(context, range)
  return datedRowsOf(dailySteps, id)
    .filter(({ recordedDate }) => recordedDate >= from && recordedDate <= to)
    .map(({ id, recordedDate, stepsCount }) => ({ id, recordedDate, stepsCount }))
}

routes.get('/my/daily-steps', (context) =>
  context.json(listSteps(context, signedInClient(context))),
)

routes.get('/clients/:id/daily-steps', (context) =>
  context.json(listSteps(context, ownClient(context, context.req.param('id')))),
)

routes.post('/my/daily-steps', async (context) => {
  const client = sendingClient(context)
  const { stepsCount, recordedDate } = await readBody(context, steps)
  // Must come before `recordSteps`, so that a refused date stores nothing.
  refuseFuture(recordedDate)
  return context.json(recordSteps(client.id, recordedDate, stepsCount))
})
