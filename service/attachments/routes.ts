/*
 * Lets a trainer keep files about a client. The upload itself happens elsewhere: POST names a
 * storage key and records it as an attachment, which the other routes list, show, convert to JSON,
 * link to, rename or remove. Each handler first resolves the client, with `ownClient` for reading
 * and `editableClient` for changes, so another trainer's client gives 404 and changes for the demo
 * client give 403.
 */
import * as z from 'zod'

import type { ClientAttachment } from '@/domain/attachment'

import { createRoutes, found, readBody, type ApiContext } from '../api/http'
import { editableClient, ownClient } from '../api/ownClient'
import { fileUrl } from '../api/request'
import { idFor } from '../ids'
import type { ClientRow } from '../people'
import { nameOf, optionalText } from '../programs/routes/schemas'
import { readSpreadsheet } from '../spreadsheets/contents'
import { storageKey } from '../storage/keys'
import { uploadRules } from '../storage/rules'
import { checkFiles } from '../storage/uploads'
import { attachments, attachmentsOf, type AttachmentRow } from './attachments'

/**
 * The fields that can still be changed later. `newAttachment` extends them and stays strict, so
 * unknown fields are refused in both.
 */
const words = z.strictObject({
  title: nameOf('файла'),
  note: optionalText(500, 'Заметка — не больше 500 символов'),
})

const newAttachment = words.extend({
  storageKey,
  originalFileName: z.string('Укажите имя файла').min(1, 'Укажите имя файла').max(255),
  contentType: z.enum(
    Object.keys(uploadRules.attachment.extensions),
    'Неподдерживаемый формат файла',
  ),
  sizeBytes: z.int().positive(),
})

/**
 * Copies field by field to keep `clientId` and `storageKey` out of the answers.
 */
function describe(attachment: AttachmentRow): ClientAttachment {
  const { id, title, note, originalFileName, contentType, sizeBytes, createdOnUtc } = attachment
  return { id, title, note, originalFileName, contentType, sizeBytes, createdOnUtc }
}

/** The attachment named in the request's path. */
function attachmentOf(context: ApiContext, client: ClientRow): AttachmentRow {
  const attachment = attachments.get(context.req.param('attachmentId') ?? '')
  // A file of another client is answered like an unknown id, so the path can't be used to reach
  // across clients.
  return found(attachment?.clientId === client.id ? attachment : undefined, 'Файл')
}

/** Files that a trainer keeps about a client. The client can't see them. */
export const routes = createRoutes().basePath('/clients/:clientId/attachments')

routes.get('/', (context) => {
  const client = ownClient(context, context.req.param('clientId'))
  return context.json(attachmentsOf(client.id).map(describe))
})

routes.post('/', async (context) => {
  const client = editableClient(context, context.req.param('clientId'))
  const entered = await readBody(context, newAttachment)
  checkFiles(context, [entered.storageKey], { categories: ['attachment'], clientId: client.id })
  const id = idFor('attachment', entered.storageKey) // the same id for a repeated confirmation
  // A repeated confirmation keeps the first time: confirmed on Monday and again on Tuesday with a
  // new title, the file gets the title but stays at Monday's place in the list.
  const createdOnUtc = attachments.get(id)?.createdOnUtc ?? new Date().toISOString()
  const row = attachments.put({ ...entered, id, clientId: client.id, createdOnUtc })
  void readSpreadsheet(entered.storageKey) // parsed in advance, since people open the file next
  return context.json(describe(row), 201)
})

routes.get('/:attachmentId', (context) => {
  const client = ownClient(context, context.req.param('clientId'))
  return context.json(describe(attachmentOf(context, client)))
})

routes.get('/:attachmentId/content', (context) => {
  const client = ownClient(context, context.req.param('clientId'))
  // The lookup has to happen before the stream is made: its 404 can't be sent any more once the
  // answer has begun with 200.
  const content = readSpreadsheet(attachmentOf(context, client).storageKey)
  // Streamed, since awaiting a large file would block the transactions of other requests.
  const body = new ReadableStream({
    async start(controller) {
      controller.enqueue(new TextEncoder().encode(JSON.stringify(await content)))
      controller.close()
    },
  })
  return context.body(body, 200, { 'Content-Type': 'application/json' })
})

routes.get('/:attachmentId/download', (context) => {
  const client = ownClient(context, context.req.param('clientId'))
  const { storageKey, originalFileName } = attachmentOf(context, client)
  const url = new URL(fileUrl(context, storageKey))
  // `searchParams` escapes the name, so one such as `A & B.xlsx` remains a single parameter.
  url.searchParams.set('download', originalFileName)
  return context.json({ downloadUrl: url.href })
})

routes.patch('/:attachmentId', async (context) => {
  const client = editableClient(context, context.req.param('clientId'))
  const { id } = attachmentOf(context, client)
  // Taking `words` alone keeps the storage key, type and size as they were confirmed.
  attachments.update(id, await readBody(context, words))
  return context.body(null, 204)
})

routes.delete('/:attachmentId', (context) => {
  const client = editableClient(context, context.req.param('clientId'))
  // Removes the row; this handler leaves the stored content alone.
  attachments.remove(attachmentOf(context, client).id)
  return context.body(null, 204)
})
