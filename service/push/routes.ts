/*
 * Registers devices for pushes and sets or cancels the push at the end of a rest. Each route
 * starts from the signed-in account and refuses devices and timers of other accounts. A timer
 * refers to its device by the registration's id, and the token is looked up only when the push is
 * due. Revisions tell putSignal which of two requests is newer.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { createRoutes, found, problem, readBody, readQuery, type ApiContext } from '../api/http'
import { signedInAccount } from '../api/people'
import { pushRegistrations } from './registrations'
import { lastRevisionOf, putSignal, restTimerSignals } from './restTimerSignals'

const registration = z.strictObject({
  token: z.string().min(1),
  platformValue: z.int().min(1).max(3),
  userAgent: z.string(),
})

const revision = z.int().min(1)

/**
 * The returnPath must begin with exactly one slash, because a browser reads '//name' as another
 * host.
 */
const signal = z.strictObject({
  pushRegistrationId: z.string(),
  endsOnUtc: z.iso.datetime(),
  returnPath: z.string().regex(/^\/(?!\/)/),
  requestedDurationSeconds: z.int().min(5).max(3600),
  revision,
})

/**
 * Query values arrive as text, so '3' is turned into a number before the rules for revisions
 * apply.
 */
const cancellation = z.strictObject({
  revision: z.coerce.number().pipe(revision),
  pushRegistrationId: z.string(),
})

export const routes = createRoutes()

/** A device belongs to one account: registering it again changes the owner. */
routes.post('/notifications/push-tokens', async (context) => {
  const { id: accountId } = signedInAccount(context)
  const device = await readBody(context, registration)
  const known = pushRegistrations.find(({ token }) => token === device.token)
  // The id stays the same for the same account. A new owner gets a new id, so timers of the
  // previous one no longer find this device.
  const { id: registrationId } = pushRegistrations.put({
    id: known?.accountId === accountId ? known.id : randomUUID(),
    accountId,
    ...device,
    createdOnUtc: new Date().toISOString(),
  })
  // Keeps a token in a single row after the owner has changed.
  if (known && known.id !== registrationId) pushRegistrations.remove(known.id)
  return context.json({ registrationId, restTimerRevision: lastRevisionOf(accountId) })
})

const PLATFORMS: Readonly<Record<number, string>> = { 1: 'Web', 2: 'Android', 3: 'Ios' }

routes.get('/notifications/push-tokens/me', (context) => {
  const { id } = signedInAccount(context)
  const devices = pushRegistrations.filter(({ accountId }) => accountId === id)
  return context.json(
    devices.map(({ id, platformValue, createdOnUtc, userAgent }) => {
      // This id is the registration's, not the account's as above. The token is left out of the
      // answer.
      return { id, platform: PLATFORMS[platformValue], createdOnUtc, userAgent }
    }),
  )
})

routes.delete('/notifications/push-tokens/:id', (context) => {
  const { id: accountId } = signedInAccount(context)
  const device = pushRegistrations.get(context.req.param('id'))
  // A missing device and somebody else's get the same answer.
  if (device?.accountId !== accountId) throw problem(404)
  pushRegistrations.remove(device.id)
  return context.body(null, 204)
})

function signalOf(context: ApiContext, timerId: string) {
  const { id: accountId } = signedInAccount(context)
  const known = restTimerSignals.get(timerId)
  // An unknown id is accepted: a PUT creates the signal, and a cancellation may arrive before the
  // PUT it belongs to.
  if (known && known.accountId !== accountId) throw problem(403)
  return { id: timerId, accountId }
}

routes.put('/notifications/rest-timers/:id', async (context) => {
  const timer = signalOf(context, context.req.param('id'))
  const { pushRegistrationId, revision, endsOnUtc, returnPath } = await readBody(context, signal)
  const device = found(pushRegistrations.get(pushRegistrationId), 'Устройство')
  // Without this check, a timer could send its push to another account's device.
  if (device.accountId !== timer.accountId) throw problem(403)
  putSignal({ ...timer, revision, order: { registrationId: device.id, endsOnUtc, returnPath } })
  return context.body(null, 204)
})

routes.delete('/notifications/rest-timers/:id', (context) => {
  const timer = signalOf(context, context.req.param('id'))
  const { revision } = readQuery(context, cancellation)
  // Stores the cancellation instead of removing the row. After one with revision 3, a late PUT
  // with 3 is ignored, while 4 sets the timer again.
  putSignal({ ...timer, revision, order: null })
  return context.body(null, 204)
})
