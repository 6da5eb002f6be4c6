import * as z from 'zod'

import { createRoutes, problem, readBody } from '../api/http'
import { signedInClient, signedInPerson, signedInTrainer } from '../api/people'
import { clients } from '../people'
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
  const { trainer, client } = signedInPerson(context)
  const { targetClientId, ...upload } = await readBody(context, media)
  if (targetClientId) {
    const target = clients.get(targetClientId)
    const isAllowed = target && (target.trainerId === trainer?.id || target.id === client?.id)
    if (!isAllowed) throw problem(404, { detail: 'Клиент не найден' })
  }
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
  signedInClient(context)
  const upload = await readBody(context, file)
  return context.json(createUploadGrant(context, { ...upload, category: 'checkin-photo' }))
})

routes.post('/clients/:clientId/attachments/upload-grant', async (context) => {
  const trainer = signedInTrainer(context)
  if (clients.get(context.req.param('clientId'))?.trainerId !== trainer.id) {
    throw problem(404, { detail: 'Клиент не найден' })
  }
  const upload = await readBody(context, file)
  return context.json(createUploadGrant(context, { ...upload, category: 'attachment' }))
})

routes.post('/feedback/upload-grant', async (context) => {
  signedInTrainer(context)
  const upload = await readBody(context, file)
  return context.json(createUploadGrant(context, { ...upload, category: 'screenshot' }))
})
