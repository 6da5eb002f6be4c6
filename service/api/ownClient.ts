import * as z from 'zod'

import { clients, type ClientRow } from '../people'
import { isBlocked } from '../safety/safety'
import { found, problem, readQuery, type ApiContext } from './http'
import { signedInClient, signedInTrainer } from './people'

/** 404 unless the client belongs to the signed-in trainer. */
export function ownClient(context: ApiContext, clientId: string): ClientRow {
  const trainer = signedInTrainer(context)
  const client = clients.get(clientId)
  return found(client?.trainerId === trainer.id ? client : undefined, 'Клиент')
}

/** The client for a change that they don't see. Throws for the demo client, which is read-only. */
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

/** The client for a change that they see. Also throws while client or trainer have blocked the other. */
export function reachableClient(context: ApiContext, clientId: string): ClientRow {
  return refuseBlocked(editableClient(context, clientId))
}

/** The signed-in client, for changes. Throws while client or trainer have blocked the other. */
export function sendingClient(context: ApiContext): ClientRow {
  return refuseBlocked(signedInClient(context))
}

const ofClient = z.strictObject({ clientId: z.string('Выберите клиента') })

/** The client named in the query of a trainer's request. */
export function queriedClient(context: ApiContext): ClientRow {
  return ownClient(context, readQuery(context, ofClient).clientId)
}
