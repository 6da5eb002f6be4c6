import * as z from 'zod'

import type { TrainerBrandingUpdate } from '@/domain/trainer'

import { createRoutes, readBody } from '../api/http'
import { signedInTrainer } from '../api/people'
import { imageKey, videoKey } from '../storage/keys'
import { brandingOf } from './branding'
import { brandings } from './settings'

const photoGuide = z.object({
  instructions: z.string().max(2000, 'Инструкция — не больше 2000 символов').nullable(),
  referenceImages: z
    .array(z.object({ key: imageKey, order: z.int().min(0) }))
    .max(6, 'Максимум 6 изображений'),
  videoKey: videoKey.nullable(),
})

const update: z.ZodType<TrainerBrandingUpdate> = z.object({
  logoKey: imageKey.nullable(),
  primaryColor: z
    .string()
    .regex(/^#([0-9a-f]{3}|[0-9a-f]{6})$/i, 'Цвет — в виде #c96442')
    .nullable(),
  welcomeMessage: z.string().max(500, 'Приветствие — не больше 500 символов').nullable(),
  photoGuide: photoGuide.nullable(),
})

export const routes = createRoutes()

routes.get('/trainers/me/branding', (context) =>
  context.json(brandingOf(context, signedInTrainer(context).id)),
)

routes.put('/trainers/me/branding', async (context) => {
  const { id } = signedInTrainer(context)
  brandings.put({ id, ...(await readBody(context, update)) })
  return context.body(null, 204)
})
