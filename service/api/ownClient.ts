import { clients, type ClientRow } from '../people'
import { isBlocked } from '../safety/safety'
import { found, problem, type ApiContext } from './http'
import { signedInClient, signedInTrainer } from './people'

/** A client of the signed-in trainer; somebody else's client doesn't exist for them. */
export function ownClient(context: ApiContext, clientId: string): ClientRow {
  const trainer = signedInTrainer(context)
  const client = clients.get(clientId)
  return found(client?.trainerId === trainer.id ? client : undefined, 'Клиент')
}

/** For what the trainer keeps to themself; the demo client is there to be looked at. */
export function editableClient(context: ApiContext, clientId: string): ClientRow {
  const client = ownClient(context, clientId)
  if (!client.isDemo) return client
  throw problem(403, {
    detail: 'Демо-клиента нельзя изменить',
    error_code: 'Demo.ReadOnly',
  })
}

function refuseBlocked(client: ClientRow): ClientRow {
  if (!isBlocked(client)) return client
  throw problem(403, { detail: 'Обмен с этим пользователем заблокирован' })
}

/** For all that the client gets to see: it stops while one of the two has blocked the other. */
export function reachableClient(context: ApiContext, clientId: string): ClientRow {
  return refuseBlocked(editableClient(context, clientId))
}

/** The signed-in client, for all that their trainer gets to see. */
export function sendingClient(context: ApiContext): ClientRow {
  return refuseBlocked(signedInClient(context))
}

/** The client that a trainer names in the query of a list. */
export function queriedClient(context: ApiContext): ClientRow {
  return ownClient(context, context.req.query('clientId') ?? '')
}
