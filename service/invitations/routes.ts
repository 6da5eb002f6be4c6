/*
 * Lets a trainer see, create and prolong a client's invitation. The routes that change something
 * first check access to the client and refuse if the client already has an account.
 */
import { createRoutes, found, problem } from '../api/http'
import { editableClient, ownClient } from '../api/ownClient'
import type { ClientRow } from '../people'
import {
  describeInvitation,
  ensureInvitation,
  invitations,
  latestInvitationOf,
  renew,
} from './invitations'

function refuseWithAccount({ accountId }: ClientRow): void {
  if (accountId) throw problem(409, { detail: 'У клиента уже есть аккаунт' })
}

export const routes = createRoutes()

routes.get('/invitations/client/:clientId', (context) => {
  const client = ownClient(context, context.req.param('clientId'))
  const invitation = latestInvitationOf(client.id)
  // A client who was never invited is no error: the answer is 204 without a body.
  return invitation ? context.json(describeInvitation(invitation)) : context.body(null, 204)
})

routes.post('/invitations/client/:clientId/ensure', (context) => {
  const client = editableClient(context, context.req.param('clientId'))
  refuseWithAccount(client)
  // Repeating the request is harmless: an open invitation stays as it is.
  ensureInvitation(client.id)
  return context.body(null, 204)
})

routes.post('/invitations/:id/resend', (context) => {
  const invitation = found(invitations.get(context.req.param('id')), 'Приглашение')
  // The request names only the invitation, so access is checked through the client it belongs to.
  refuseWithAccount(editableClient(context, invitation.clientId))
  if (invitation.acceptedOnUtc) throw problem(409, { detail: 'Это приглашение уже принято' })
  // Only the expiry date changes; the code stays the same.
  renew(invitation)
  return context.body(null, 204)
})
