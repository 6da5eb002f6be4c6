/*
 * Hands out upload permissions, with one route for each kind of use. Every route establishes who
 * is asking, reads the body by a strict schema and leaves the rest to `createUploadGrant`. The
 * category comes from the body where a schema lists the choices, and otherwise from the route. The
 * client recorded with the grant matters later, when `checkFiles` compares it with the record's.
 */
import * as z from 'zod'

import { createRoutes, readBody, type ApiContext } from '../api/http'
import { editableClient, reachableClient, sendingClient } from '../api/ownClient'
import { signedInClient, signedInPerson, signedInTrainer } from '../api/people'
import { createUploadGrant } from './grants'

/**
 * Strict, so a body with unknown fields, such as a `clientId` of its own, doesn't match.
 */
const screenshot = z.strictObject({ contentType: z.string(), sizeBytes: z.int().positive() })
const file = screenshot.extend({ fileName: z.string().min(1) })

const media = file.extend({
  category: z.enum([
    'workout-video',
    'feedback-video',
    'feedback-audio',
    'feedback-photo',
    'checkin-video',
    'exercise-video',
    'checkin-photo',
    'progress-photo',
  ]),
  targetClientId: z.string().optional(),
})

const trainerFile = file.extend({
  category: z.enum(['avatar', 'logo', 'photo-guide-image', 'photo-guide-video']),
})

export const routes = createRoutes()

/** The client to whose records the file will belong. */
function ownerOf(context: ApiContext, targetClientId: string | undefined): string | null {
  // For a signed-in client, a `targetClientId` in the body has no effect.
  if (signedInPerson(context).client) return sendingClient(context).id
  // Null stands for the trainer's own files.
  return targetClientId === undefined ? null : reachableClient(context, targetClientId).id
}

routes.post('/media/upload-grant', async (context) => {
  // Taken out of the body, since the grant gets the resolved `clientId` instead.
  const { targetClientId, ...upload } = await readBody(context, media)
  return context.json(
    createUploadGrant(context, { ...upload, clientId: ownerOf(context, targetClientId) }),
  )
})

routes.post('/trainers/me/upload-grant', async (context) => {
  // The returned value isn't needed: without a `clientId`, the grant counts as the trainer's own.
  signedInTrainer(context)
  return context.json(createUploadGrant(context, await readBody(context, trainerFile)))
})

routes.post('/my/upload-grant', async (context) => {
  const { id: clientId } = signedInClient(context)
  const upload = await readBody(context, file)
  // The fixed category stands after the spread, so it would win over one from the body.
  return context.json(createUploadGrant(context, { ...upload, category: 'avatar', clientId }))
})

routes.post('/my/check-ins/upload-grant', async (context) => {
  const { id: clientId } = sendingClient(context)
  const upload = await readBody(context, file)
  return context.json(
    createUploadGrant(context, { ...upload, category: 'checkin-photo', clientId }),
  )
})

routes.post('/clients/:clientId/attachments/upload-grant', async (context) => {
  // The client comes from the address and is resolved before the body is read.
  const { id: clientId } = editableClient(context, context.req.param('clientId'))
  const upload = await readBody(context, file)
  return context.json(createUploadGrant(context, { ...upload, category: 'attachment', clientId }))
})

routes.post('/feedback/upload-grant', async (context) => {
  signedInTrainer(context)
  const upload = await readBody(context, screenshot)
  return context.json(createUploadGrant(context, { ...upload, category: 'screenshot' }))
})
