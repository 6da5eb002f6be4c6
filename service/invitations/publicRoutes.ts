/*
 * Lets an invited person look at an invitation and create an account with it. Both routes find the
 * invitation by its code through findOpen, which refuses unknown and used ones. Expiry is left to
 * the routes, since they treat it differently.
 */
import * as z from 'zod'

import type { PublicInvitation } from '@/domain/invitation'

import { createRoutes, problem, readBody, type ApiContext } from '../api/http'
import { accountFields, signUp } from '../clients/signUp'
import { clients, type ClientRow } from '../people'
import { publicBrandingOf } from '../trainers/branding'
import { invitations, isExpired, type InvitationRow } from './invitations'

function findOpen(context: ApiContext): { invitation: InvitationRow; client: ClientRow } {
  const invitation = invitations.find(({ code }) => code === context.req.param('code'))
  const client = clients.get(invitation?.clientId ?? '')
  if (!invitation || !client) throw problem(404, { error_code: 'Invitations.NotFound' })
  // The client's account counts too: once it exists, the client's other invitations are refused as
  // well.
  if (invitation.acceptedOnUtc || client.accountId) {
    throw problem(410, { error_code: 'Invitations.AlreadyAccepted' })
  }
  return { invitation, client }
}

/** Requests without a sign-in: the invitation's code gives access. */
export const publicRoutes = createRoutes()

publicRoutes.get('/public/invitations/:code', (context) => {
  const { invitation, client } = findOpen(context)
  // Takes the photo guide out of the branding, so that it isn't part of the public answer.
  const { photoGuide: _, ...branding } = publicBrandingOf(context, client.trainerId)
  const clientFirstName = client.firstName
  // An expired invitation is still described, with isValid false; only accepting it is refused.
  const isValid = !isExpired(invitation)
  return context.json<PublicInvitation>({ isValid, clientFirstName, ...branding })
})

publicRoutes.post('/public/invitations/:code/accept', async (context) => {
  const { invitation, client } = findOpen(context)
  if (isExpired(invitation)) throw problem(410, { error_code: 'Invitations.AlreadyExpired' })
  signUp(client, await readBody(context, z.strictObject(accountFields)))
  // Marked as accepted only at the end: if the body is rejected, the invitation stays open for
  // another attempt.
  invitations.update(invitation.id, { acceptedOnUtc: new Date().toISOString() })
  return context.body(null, 204)
})
