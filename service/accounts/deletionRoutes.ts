/*
 * Starts the deletion of an account and lets its owner follow it. A signed-in trainer or client
 * confirms with the password, which stores a deletion in the stage 'Requested' under the account's
 * id; `workOnDeletions` moves it on from there. Once the account is removed, the public routes
 * recognize the owner by the status token, or by the recovery secret whose hash came with the
 * request.
 */
import { createHash, randomBytes } from 'node:crypto'

import * as z from 'zod'

import type {
  AccountDeletionAvailability,
  AccountDeletionStatus,
  DeletionReceipt,
} from '@/domain/accountDeletion'

import { createRoutes, found, problem, readBody, type ApiContext } from '../api/http'
import { signedInAccount, signedInClient, signedInTrainer } from '../api/people'
import { accounts, hashPassword, passwordMatches } from './accounts'
import { accountDeletions, enterStage, type AccountDeletion } from './deletions'

const COMPLETES_WITHIN_HOURS = 24

/**
 * The hash is the base64 form of 32 bytes, 43 characters and one "=", just as the recovery route
 * computes it. Another form would never be found again.
 */
const request = z.strictObject({
  password: z.string().min(1).max(1024),
  recoveryHash: z.string().regex(/^[A-Za-z0-9+/]{43}=$/),
})
const confirmedRequest = request.extend({ confirmation: z.string() })

const recovery = z.strictObject({ recoverySecret: z.string().regex(/^[\w-]{43}$/) })

const describe = ({ stage }: AccountDeletion): AccountDeletionStatus => ({
  status: stage,
  canRetry: stage === 'Failed',
})

/**
 * Starting, looking up and recovering a deletion give the same receipt, so a lost status token can
 * be had again.
 */
const receiptOf = (deletion: AccountDeletion): DeletionReceipt => ({
  ...describe(deletion),
  statusToken: deletion.statusToken,
  completesWithinHours: COMPLETES_WITHIN_HOURS,
})

function requestDeletion(
  context: ApiContext,
  { password, recoveryHash }: z.output<typeof request>,
): Response {
  const account = signedInAccount(context)
  // An account has one deletion, since both share an id. A second request must not replace the
  // token and recovery hash that the first one stored.
  if (accountDeletions.get(account.id)) {
    throw problem(409, { error_code: 'Accounts.DeletionAlreadyRequested' })
  }
  if (!passwordMatches(account, password)) throw problem(401, { detail: 'Неверный пароль' })

  // The old password stops matching at once, while the account stays until the stage 'Requested'
  // has lasted 3 seconds. This has to follow the password check above.
  accounts.update(account.id, { passwordHash: hashPassword(randomBytes(32).toString('hex')) })
  const deletion = accountDeletions.put({
    id: account.id,
    stage: 'Requested',
    stageSince: Date.now(),
    statusToken: randomBytes(32).toString('base64url'),
    recoveryHash,
  })
  return context.json(receiptOf(deletion))
}

export const routes = createRoutes()

routes.get('/account-deletions/availability', (context) => {
  const availability: AccountDeletionAvailability = {
    enabled: true,
    completesWithinHours: COMPLETES_WITHIN_HOURS,
  }
  return context.json(availability)
})

routes.post('/trainers/me/deletion-requests', async (context) => {
  signedInTrainer(context)
  // `entered` is left with the two fields that clients send as well, so both routes can share
  // `requestDeletion`.
  const { confirmation, ...entered } = await readBody(context, confirmedRequest)
  if (confirmation !== 'УДАЛИТЬ') throw problem(422, { detail: 'Введите УДАЛИТЬ' })
  return requestDeletion(context, entered)
})

routes.post('/my/account/deletion-requests', async (context) => {
  signedInClient(context)
  return requestDeletion(context, await readBody(context, request))
})

routes.get('/account-deletions/mine', (context) => {
  const deletion = accountDeletions.get(signedInAccount(context).id)
  return context.json(receiptOf(found(deletion, 'Заявка')))
})

/** Requests without a sign-in, since the account is closed already. */
export const publicRoutes = createRoutes()

publicRoutes.post('/account-deletions/recover', async (context) => {
  const { recoverySecret } = await readBody(context, recovery)
  const secret = Buffer.from(recoverySecret, 'base64url')
  // The decoded bytes are hashed, not the text of the secret, so whoever makes the recovery hash
  // must do the same.
  const hash = createHash('sha256').update(secret).digest('base64')
  const deletion = accountDeletions.find(({ recoveryHash }) => recoveryHash === hash)
  return context.json(receiptOf(found(deletion, 'Заявка')))
})

function deletionOfToken(context: ApiContext): AccountDeletion {
  const header = context.req.header('Authorization')
  // A missing header equals no token and ends in the same 401 as a wrong one.
  const deletion = accountDeletions.find(({ statusToken }) => header === `Bearer ${statusToken}`)
  if (!deletion) throw problem(401, { detail: 'Код недействителен' })
  return deletion
}

publicRoutes.get('/account-deletions/status', (context) =>
  context.json(describe(deletionOfToken(context))),
)

publicRoutes.post('/account-deletions/retry', (context) => {
  const { id, stage } = deletionOfToken(context)
  // Repeating the request leaves a deletion that is under way alone. The deletion is looked up
  // again for the answer, which then says 'Purging' and no longer offers a retry.
  if (stage === 'Failed') enterStage(id, 'Purging')
  return context.json(describe(deletionOfToken(context)))
})
