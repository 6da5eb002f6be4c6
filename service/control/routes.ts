/*
 * Gives tests an HTTP interface to the service's state: resetting it, adding faults and outages,
 * making answers sparse, choosing a release, reading the log and changing accounts. Bodies are
 * validated before anything changes. Most routes only pass values to the shared `Control`, while
 * restoring data, transactions and token lifetimes are left to the actions handed in by the
 * caller. Errors come back as JSON.
 */
import { Hono } from 'hono'
import { HTTPException } from 'hono/http-exception'
import * as z from 'zod'

import type { Control } from '.'
import { findAccount } from '../accounts/accounts'
import { clientOf, clients, trainerOf } from '../people'
import { keepSetsApart } from '../progress/progress'
import { faultSchema } from './faults'

const outage = z.union([z.boolean(), z.literal('hang')]).optional()
const outageSchema = z.strictObject({ api: outage, identity: outage })

const answersSchema = z.strictObject({ sparse: z.boolean() })

const releaseSchema = z.strictObject({ folder: z.string() })

const accountSchema = z.strictObject({
  trainer: z.string().optional(),
  tokenSeconds: z.int().min(61, 'the application refreshes 60 s before the end').optional(),
})

export interface ControlActions {
  /** Restores the seed data, and removes all sign-in sessions. */
  reset: () => Promise<void>
  /**
   * The work reports a boolean. In this file it returns true after the move, and a refusal leaves
   * it as an exception.
   */
  transaction: (work: () => Promise<boolean>) => Promise<void>
  setTokenLife: (accountId: string, seconds: number) => void
}

function refuse(status: 400 | 404, message: string): HTTPException {
  return new HTTPException(status, { message })
}

async function read<T extends z.ZodType>(request: Request, schema: T): Promise<z.output<T>> {
  // A body that isn't JSON becomes undefined, which the schema refuses, so the test gets a 400
  // with a readable reason instead of a 500.
  const body: unknown = await request.json().catch(() => undefined)
  const { data, error } = schema.safeParse(body)
  if (error) throw refuse(400, z.prettifyError(error))
  return data
}

/**
 * Both people are looked up before the update, so a 404 leaves the client with the present
 * trainer.
 */
function moveClient(email: string, accountId: string, trainerEmail: string): void {
  const client = clientOf(accountId)
  const trainer = trainerOf(findAccount(trainerEmail)?.id ?? '')
  if (!client) throw refuse(404, `${email} is no client`)
  if (!trainer) throw refuse(404, `${trainerEmail} is no trainer`)
  clients.update(client.id, { trainerId: trainer.id })
}

export function controlRoutes(control: Control, actions: ControlActions): Hono {
  const routes = new Hono()

  routes.onError((error, context) => {
    // Deliberate refusals keep their status. Other errors become 500 and are printed, as they
    // point to a failure in the service.
    const status = error instanceof HTTPException ? error.status : 500
    if (status === 500) console.error(error)
    return context.json({ error: error.message }, status)
  })

  // Two places hold this setting. Changing it only through here keeps them in step.
  function setSparse(isSparse: boolean): void {
    control.isSparse = isSparse
    keepSetsApart(isSparse)
  }

  routes.post('/reset', async (context) => {
    control.reset()
    // `control.reset` doesn't touch the sparse setting, so it is switched off separately.
    setSparse(false)
    await actions.reset()
    return context.json({})
  })

  routes.post('/faults', async (context) => {
    control.faults.add(await read(context.req.raw, faultSchema))
    return context.json({})
  })

  routes.delete('/faults', (context) => {
    control.faults.clear()
    return context.json({})
  })

  routes.post('/outage', async (context) => {
    const { api, identity } = await read(context.req.raw, outageSchema)
    // A server left out of the body keeps its state: `{ "api": false }` ends the API's outage and
    // leaves the identity server's as it is.
    if (api !== undefined) control.setOutage('api', api)
    if (identity !== undefined) control.setOutage('identity', identity)
    return context.json({})
  })

  routes.post('/answers', async (context) => {
    const { sparse } = await read(context.req.raw, answersSchema)
    setSparse(sparse)
    return context.json({})
  })

  routes.post('/release', async (context) => {
    const { folder } = await read(context.req.raw, releaseSchema)
    control.release = folder
    return context.json({})
  })

  routes.get('/requests', (context) => {
    // Without a `path` the pattern `*` matches every logged request.
    return context.json(control.log.find(context.req.query('path') ?? '*'))
  })

  routes.post('/accounts/:email', async (context) => {
    const email = context.req.param('email')
    const { trainer, tokenSeconds } = await read(context.req.raw, accountSchema)
    const account = findAccount(email)
    if (!account) throw refuse(404, `No account ${email}`)
    if (trainer !== undefined) {
      await actions.transaction(async () => {
        moveClient(email, account.id, trainer)
        return true
      })
    }
    // This follows the move, so a refused move leaves the token's lifetime unchanged too.
    if (tokenSeconds !== undefined) actions.setTokenLife(account.id, tokenSeconds)
    return context.json({})
  })

  return routes
}
