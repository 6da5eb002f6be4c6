import * as z from 'zod'

import { createRoutes, readBody } from '../api/http'
import { editableClient, reachableClient, sendingClient } from '../api/ownClient'
import { signedInClient, signedInPerson, signedInTrainer } from '../api/people'
import { createUploadGrant } from './grants'

const file = z.object({ contentType: z.string(), sizeBytes: z.int().positive() })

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
  targetClientId: z.string().nullish(),
})

const trainerFile = file.extend({
  category: z.enum(['avatar', 'logo', 'photo-guide-image', 'photo-guide-video']),
})

export const routes = createRoutes()

routes.post('/media/upload-grant', async (context) => {
  const { targetClientId, ...upload } = await readBody(context, media)
  const isClient = signedInPerson(context).client !== undefined
  if (isClient) sendingClient(context)
  else if (targetClientId) reachableClient(context, targetClientId)
  return context.json(createUploadGrant(context, upload))
})

routes.post('/trainers/me/upload-grant', async (context) => {
  signedInTrainer(context)
  return context.json(createUploadGrant(context, await readBody(context, trainerFile)))
})

routes.post('/my/upload-grant', async (context) => {
  signedInClient(context)
  const upload = await readBody(context, file)
  return context.json(createUploadGrant(context, { ...upload, category: 'avatar' }))
})

routes.post('/my/check-ins/upload-grant', async (context) => {
  sendingClient(context)
  const upload = await readBody(context, file)
  return context.json(createUploadGrant(context, { ...upload, category: 'checkin-photo' }))
})

routes.post('/clients/:clientId/attachments/upload-grant', async (context) => {
  const { id } = editableClient(context, context.req.param('clientId'))
  const upload = await readBody(context, file)
  const request = { ...upload, category: 'attachment', clientId: id } as const
  return context.json(createUploadGrant(context, request))
})

routes.post('/feedback/upload-grant', async (context) => {
  signedInTrainer(context)
  const upload = await readBody(context, file)
  return context.json(createUploadGrant(context, { ...upload, category: 'screenshot' }))
})
