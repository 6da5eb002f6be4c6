import { clients, type ClientRow } from '../people'
import { relationshipOf } from '../safety/safety'
import { found, problem, type ApiContext } from './http'
import { signedInTrainer } from './people'

/** A client of the signed-in trainer; somebody else's client doesn't exist for them. */
export function ownClient(context: ApiContext, clientId: string): ClientRow {
  const trainer = signedInTrainer(context)
  const client = clients.get(clientId)
  return found(client?.trainerId === trainer.id ? client : undefined, 'Клиент')
}

/** For writes: the demo client is there to be looked at. */
export function editableClient(context: ApiContext, clientId: string): ClientRow {
  const client = ownClient(context, clientId)
  if (!client.isDemo) return client
  throw problem(403, {
    detail: 'Демо-клиента нельзя изменить',
    error_code: 'Demo.ReadOnly',
  })
}

/** For workouts, reports and materials: they stop while one of the two has blocked the other. */
export function reachableClient(context: ApiContext, clientId: string): ClientRow {
  const client = editableClient(context, clientId)
  if (!relationshipOf(client, 'byTrainer').isBlocked) return client
  throw problem(403, { detail: 'Обмен с этим пользователем заблокирован' })
}

/** The client that a trainer names in the query of a list. */
export function queriedClient(context: ApiContext): ClientRow {
  return ownClient(context, context.req.query('clientId') ?? '')
}
