/*
 * Tells a signed-in account who it is and what it may do, and registers accounts as trainers.
 * Permissions follow from the person behind the account, with those for the scanner decided by the
 * account itself. Registering stores a trainer with the account's names and email, adds a demo
 * client and answers with the trainer's id.
 */
import { randomUUID } from 'node:crypto'

import { authorizationContext } from '../api/authorizationContext'
import { createRoutes, problem, readBody } from '../api/http'
import { findPerson, signedInAccount, signedInPerson } from '../api/people'
import { callerToday } from '../api/request'
import { trainerOf, trainers } from '../people'
import { attribution } from '../telemetry/schemas'
import { createDemoClient } from '../trainers/demo'

const SCANNER_PERMISSIONS = ['food:nutrition-scanner:use', 'food:nutrition-scanner:publish']

const TRAINER_PERMISSIONS = [
  'trainers:profile:read',
  'trainers:profile:write',
  'trainers:clients:read',
  'trainers:clients:write',
  'trainers:programs:read',
  'trainers:programs:write',
]

const CLIENT_PERMISSIONS = [
  'my:profile:read',
  'my:profile:write',
  'my:program:read',
  'my:workout-results:write',
]

export const routes = createRoutes()

routes.get('/auth/permissions', (context) => {
  const account = signedInAccount(context)
  const person = findPerson(account)
  // An account may be neither trainer nor client, as before registering. It then gets no
  // permissions at all, not even those for the scanner.
  if (!person) return context.json({ permissions: [], authorizationContext: null })
  return context.json({
    permissions: [
      ...(person.trainer ? TRAINER_PERMISSIONS : CLIENT_PERMISSIONS),
      ...(account.withoutScanner ? [] : SCANNER_PERMISSIONS),
    ],
    authorizationContext: authorizationContext(account, person),
  })
})

routes.get('/auth/me', (context) => {
  return context.json(authorizationContext(signedInAccount(context), signedInPerson(context)))
})

routes.post('/trainers/register-self', async (context) => {
  // The body may be left out; one with content has to fit the schema.
  if (await context.req.text()) await readBody(context, attribution)
  const account = signedInAccount(context)
  // The account's flag is asked, not the clients' table, so the refusal also holds when there is
  // no client row.
  if (account.isClient) {
    throw problem(409, {
      error_code: 'Trainers.IdentityIsClient',
      detail: 'Этот аккаунт принадлежит клиенту',
    })
  }
  const known = trainerOf(account.id)
  // A repeated registration gets the same id and creates neither a second trainer nor another demo
  // client.
  if (known) return context.json(known.id)

  const trainer = trainers.put({
    id: randomUUID(),
    accountId: account.id,
    firstName: account.firstName,
    lastName: account.lastName,
    email: account.email,
    avatarKey: null,
    telegramUsername: null,
    onboardingTourCompleted: false,
    createdOnUtc: new Date().toISOString(),
  })
  createDemoClient(trainer, callerToday(context))
  return context.json(trainer.id)
})
