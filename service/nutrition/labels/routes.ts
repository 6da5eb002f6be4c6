/*
 * Serves the label scanner, whose state lives in one `labelSessions` row per scan. A client opens
 * a session, asks for an upload grant for each photo, commits each upload and then submits.
 * Submitting moves the session from Open to Reading, after which the background worker sets the
 * result and the client learns it by asking for the session. Every handler under `/sessions/:id`
 * loads the row through `sessionOf`, which ties it to the signed-in person.
 */
import { createHash, randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'

import { createMiddleware } from 'hono/factory'
import * as z from 'zod'

import type { FoodScannerSession, LabelSlot } from '@/domain/labelScan'

import { createRoutes, found, problem, readBody, type ApiContext, type Env } from '../../api/http'
import { signedInAccount } from '../../api/people'
import { findFile } from '../../storage/files'
import { createUploadGrant } from '../../storage/grants'
import { signedInEater } from '../eaters'
import { findPublished } from '../foods'
import { labelSessions, type LabelSession } from './sessions'

/**
 * The slots that must be committed before submission; `ingredients` is accepted below but may be
 * missing.
 */
const REQUIRED: LabelSlot[] = ['front', 'barcode', 'nutrition']

const slot = z.enum([...REQUIRED, 'ingredients'], 'Такого снимка не бывает')
const gtin = z.string().regex(/^\d{8,14}$/, 'Штрих-код — от 8 до 14 цифр')

/**
 * The checksum must be in lowercase hex, because the commit compares it as text with Node's
 * lowercase digest.
 */
const evidence = z.strictObject({
  slot,
  contentType: z.literal('image/jpeg', 'Снимок — в формате JPEG'),
  sizeBytes: z.int().positive(),
  sha256: z.string().regex(/^[\da-f]{64}$/, 'Контрольная сумма не читается'),
})

const submission = z.strictObject({ idempotencyKey: z.uuid(), clientGtin: gtin.nullable() })

/** Checked for each request, since the permission may be revoked during a scan. */
const scannersOnly = createMiddleware<Env>(async (context, next) => {
  if (signedInAccount(context).withoutScanner) {
    throw problem(403, { detail: 'Сканер этикеток вам недоступен' })
  }
  await next()
})

/**
 * An unknown id and another person's session both reach `found` as undefined, so the answer does
 * not reveal that the session exists.
 */
function sessionOf(context: ApiContext): LabelSession {
  const session = labelSessions.get(context.req.param('id') ?? '')
  const isOwn = session?.ownerId === signedInEater(context).ownerId
  return found(isOwn ? session : undefined, 'Сессия сканера')
}

function openSessionOf(context: ApiContext): LabelSession {
  const session = sessionOf(context)
  if (session.status === 'Open') return session
  throw problem(409, { detail: 'Сессия сканера уже завершена' })
}

export const routes = createRoutes().basePath('/food-scanner')

// Must stand before the handlers: Hono runs middleware in the order of registration.
routes.use(scannersOnly)

routes.post('/sessions', async (context) => {
  const eater = signedInEater(context)
  const { clientGtin } = await readBody(context, z.strictObject({ clientGtin: gtin.nullable() }))
  const sessionId = randomUUID()
  labelSessions.put({
    id: sessionId,
    ...eater,
    status: 'Open',
    clientGtin,
    photos: {},
    submissionKey: null,
    submittedOnUtc: null,
  })
  return context.json({ sessionId }, 201)
})

// Looks only among published foods, so a person's own food with this barcode is not returned.
routes.post('/resolve', async (context) => {
  const body = await readBody(context, z.strictObject({ gtin }))
  const food = found(findPublished(signedInEater(context), body.gtin), 'Продукт')
  return context.json({ catalogItemId: food.id })
})

routes.get('/sessions/:id', (context) => {
  const { status, catalogItemId, parsed, gateReasons, clientGtin } = sessionOf(context)
  // Fields are picked one by one to keep storage keys, checksums and the submission key out of the
  // answer.
  const answer: FoodScannerSession = { status, catalogItemId, parsed, gateReasons, clientGtin }
  return context.json(answer)
})

routes.post('/sessions/:id/evidence/grant', async (context) => {
  const { id, photos } = openSessionOf(context)
  const { slot, sha256, ...photo } = await readBody(context, evidence)
  const grant = createUploadGrant(context, { ...photo, category: 'label-photo' })
  // A new grant for a slot replaces the earlier photo and clears its commit, so a retaken photo
  // has to be committed again.
  const taken = { storageKey: grant.key, sha256, isCommitted: false }
  labelSessions.update(id, { photos: { ...photos, [slot]: taken } })
  return context.json(grant)
})

routes.post('/sessions/:id/evidence/:slot/commit', (context) => {
  const { id, photos } = openSessionOf(context)
  // An unknown slot name gives undefined here and is then treated like a photo that was never
  // granted.
  const name = slot.safeParse(context.req.param('slot')).data
  const photo = found(name && photos[name], 'Снимок')
  const path = findFile(photo.storageKey)
  const isWhole =
    path && createHash('sha256').update(readFileSync(path)).digest('hex') === photo.sha256
  if (!name || !isWhole)
    throw problem(409, { detail: 'Снимок не дошёл целиком. Сделайте его ещё раз.' })
  labelSessions.update(id, { photos: { ...photos, [name]: { ...photo, isCommitted: true } } })
  return context.body(null, 204)
})

routes.post('/sessions/:id/submit', async (context) => {
  const { id, photos, submissionKey } = sessionOf(context)
  const { idempotencyKey, clientGtin } = await readBody(context, submission)
  // Compared before the check for an open session: a repeated request arrives when the status is
  // already Reading or later, and must get the same 204 instead of a 409.
  if (submissionKey === idempotencyKey) return context.body(null, 204)
  openSessionOf(context)
  if (!REQUIRED.every((slot) => photos[slot]?.isCommitted)) {
    throw problem(409, { detail: 'Не хватает снимков этикетки' })
  }
  // The barcode sent now replaces the one given at opening, and the time starts the delay that the
  // worker waits for.
  labelSessions.update(id, {
    status: 'Reading',
    clientGtin,
    submissionKey: idempotencyKey,
    submittedOnUtc: new Date().toISOString(),
  })
  return context.body(null, 204)
})

/** The application sends this whenever the scanner is closed, even after a result. */
routes.post('/sessions/:id/cancel', (context) => {
  // Published and NeedsReview are left alone, so closing the scanner does not erase a result.
  // Cancelling during Reading works because the worker checks the status again before it writes.
  const { id, status } = sessionOf(context)
  if (status === 'Open' || status === 'Reading') labelSessions.update(id, { status: 'Cancelled' })
  return context.body(null, 204)
})
