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

const request = z.object({
  password: z.string().min(1).max(1024),
  recoveryHash: z.string().regex(/^[A-Za-z0-9+/]{43}=$/),
  confirmation: z.string().optional(),
})

const recovery = z.object({ recoverySecret: z.string().regex(/^[\w-]{43}$/) })

const describe = ({ stage }: AccountDeletion): AccountDeletionStatus => ({
  status: stage,
  canRetry: stage === 'Failed',
})

const receiptOf = (deletion: AccountDeletion): DeletionReceipt => ({
  ...describe(deletion),
  statusToken: deletion.statusToken,
  completesWithinHours: COMPLETES_WITHIN_HOURS,
})

async function requestDeletion(context: ApiContext, mustConfirm: boolean): Promise<Response> {
  const account = signedInAccount(context)
  const { password, recoveryHash, confirmation } = await readBody(context, request)
  if (accountDeletions.get(account.id)) {
    throw problem(409, { error_code: 'Accounts.DeletionAlreadyRequested' })
  }
  if (mustConfirm && confirmation !== 'УДАЛИТЬ') throw problem(422, { detail: 'Введите УДАЛИТЬ' })
  if (!passwordMatches(account, password)) throw problem(401, { detail: 'Неверный пароль' })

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

routes.post('/trainers/me/deletion-requests', (context) => {
  signedInTrainer(context)
  return requestDeletion(context, true)
})

routes.post('/my/account/deletion-requests', (context) => {
  signedInClient(context)
  return requestDeletion(context, false)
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
  const hash = createHash('sha256').update(secret).digest('base64')
  const deletion = accountDeletions.find(({ recoveryHash }) => recoveryHash === hash)
  return context.json(receiptOf(found(deletion, 'Заявка')))
})

function deletionOfToken(context: ApiContext): AccountDeletion {
  const header = context.req.header('Authorization')
  const deletion = accountDeletions.find(({ statusToken }) => header === `Bearer ${statusToken}`)
  if (!deletion) throw problem(401, { detail: 'Код недействителен' })
  return deletion
}

publicRoutes.get('/account-deletions/status', (context) =>
  context.json(describe(deletionOfToken(context))),
)

publicRoutes.post('/account-deletions/retry', (context) => {
  const { id, stage } = deletionOfToken(context)
  if (stage === 'Failed') enterStage(id, 'Purging')
  return context.json(describe(deletionOfToken(context)))
})
