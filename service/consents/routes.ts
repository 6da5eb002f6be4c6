/*
 * Publishes the current consent policy without sign-in, and lets signed-in trainers and clients
 * read and grant their own consents. Both roles get the same two routes from one loop, while
 * revoking exists here for trainers only. The person's id comes from the sign-in and not from the
 * request.
 */
import * as z from 'zod'

import { createRoutes, problem, readBody } from '../api/http'
import { signedInClient, signedInTrainer } from '../api/people'
import { removeOwnRecords } from '../trainers/ownRecords'
import {
  CONSENT_TYPES,
  consentPolicy,
  consentsOf,
  grantConsent,
  policyFor,
  revokeConsent,
} from './consents'

const consentType = z.enum(CONSENT_TYPES)
const grant = z.strictObject({
  consentType,
  policyVersion: z.string(),
  consentTextHash: z.string(),
})

export const publicRoutes = createRoutes()

publicRoutes.get('/public/consent-policy', (context) => context.json(consentPolicy))

export const routes = createRoutes()

// The role forms the path, as in `/trainers/me/consents`, and also selects the policy to compare
// with.
for (const [role, signedIn] of [
  ['trainer', signedInTrainer],
  ['client', signedInClient],
] as const) {
  routes.get(`/${role}s/me/consents`, (context) =>
    context.json(consentsOf(signedIn(context).id, role)),
  )

  routes.post(`/${role}s/me/consents/grant`, async (context) => {
    const { id } = signedIn(context)
    const { consentType, policyVersion, consentTextHash } = await readBody(context, grant)
    const { version, textHash } = policyFor(role, consentType)
    // Both must match the current policy, so that nobody consents to a wording that has since been
    // replaced.
    if (policyVersion !== version || consentTextHash !== textHash) {
      throw problem(409, { detail: 'Текст согласия изменился. Обновите страницу.' })
    }
    grantConsent(id, consentType, policyVersion)
    return context.body(null, 204)
  })
}

routes.post('/trainers/me/consents/revoke', async (context) => {
  const { id } = signedInTrainer(context)
  const { consentType: type } = await readBody(context, z.strictObject({ consentType }))
  revokeConsent(id, type)
  // Without consent to health data the trainer's own records go as well; revoking the general
  // consent leaves them.
  if (type === 'health_data') removeOwnRecords(id)
  return context.body(null, 204)
})
