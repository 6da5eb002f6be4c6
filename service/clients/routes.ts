/*
 * Serves a trainer's clients over HTTP: the list, one record, adding, removing and the trainer's
 * note. Each handler first finds out who is asking, through the signed-in trainer or through a
 * lookup of the client by the id in the path. Reading and removing use `ownClient`, while changing
 * the note uses `editableClient`. The answers themselves are built in `record`.
 */
import * as z from 'zod'

import type { ClientPage, NewClient } from '@/domain/client'

import { createRoutes, readBody, readQuery } from '../api/http'
import { editableClient, ownClient } from '../api/ownClient'
import { paging, takePage } from '../api/paging'
import { signedInTrainer } from '../api/people'
import { callerToday, clientToday, fileUrl } from '../api/request'
import { containsWords } from '../exercises/search'
import { clients, fullName } from '../people'
import { addClient, personFields } from './newClient'
import { clientRecord, listItem } from './record'
import { removeClient } from './removeClient'

/**
 * Query values arrive as text, so `statusId` is coerced: "2" becomes 2, while "6" and "1.5" are
 * refused. Unknown parameters are refused too.
 */
const filters = z.strictObject({
  ...paging(25, 500),
  searchTerm: z.string().default(''),
  statusId: z.coerce.number().int().min(1).max(5).optional(),
})

const newClient: z.ZodType<NewClient> = z.strictObject(personFields)

/**
 * The text is trimmed before its length is checked, so outer spaces don't count towards the 2000.
 * Null is accepted, but a missing `text` isn't.
 */
const noteText = z.strictObject({
  text: z
    .string('Заметка не читается')
    .trim()
    .max(2000, 'Заметка — не больше 2000 символов')
    .nullable(),
})

export const routes = createRoutes()

routes.get('/clients', (context) => {
  const trainer = signedInTrainer(context)
  const { searchTerm, statusId, ...page } = readQuery(context, filters)
  const today = callerToday(context)
  const matching = clients
    .filter(
      (client) =>
        client.trainerId === trainer.id &&
        (statusId === undefined || client.statusId === statusId) &&
        containsWords(fullName(client), searchTerm),
    )
    .sort((a, b) => b.createdOnUtc.localeCompare(a.createdOnUtc))
  // The total counts the matches before the page is cut, so it can exceed the number of items.
  const answer: ClientPage = {
    items: takePage(matching, page).map((client) =>
      listItem(client, fileUrl(context, client.avatarKey), today),
    ),
    totalCount: matching.length,
  }
  return context.json(answer)
})

routes.get('/clients/:id', (context) => {
  const client = ownClient(context, context.req.param('id'))
  const avatarUrl = fileUrl(context, client.avatarKey)
  return context.json(clientRecord(client, avatarUrl, clientToday(context, client)))
})

routes.post('/clients', async (context) => {
  const trainer = signedInTrainer(context)
  const entered = await readBody(context, newClient)
  const client = addClient(trainer.id, entered)
  return context.json(client.id, 201)
})

routes.delete('/clients/:id', (context) => {
  // `removeClient` doesn't check whose client it gets, so the id must come from `ownClient`.
  removeClient(ownClient(context, context.req.param('id')).id)
  return context.body(null, 204)
})

routes.put('/clients/:id/trainer-note', async (context) => {
  const client = editableClient(context, context.req.param('id'))
  const { text } = await readBody(context, noteText)
  // A note of spaces only is trimmed to an empty text, and is stored as null like a removed note.
  clients.update(client.id, { trainerNote: text || null })
  return context.body(null, 204)
})
