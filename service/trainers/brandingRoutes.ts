import * as z from 'zod'

import type { TrainerBranding, TrainerBrandingUpdate } from '@/domain/trainer'

import { createRoutes, readBody, type ApiContext } from '../api/http'
import { signedInTrainer } from '../api/people'
import { fileUrl } from '../api/request'
import { imageKey, videoKey } from '../storage/keys'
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

const none: TrainerBrandingUpdate = {
  logoKey: null,
  primaryColor: null,
  welcomeMessage: null,
  photoGuide: null,
}

export function brandingOf(context: ApiContext, trainerId: string): TrainerBranding {
  const { logoKey, primaryColor, welcomeMessage, photoGuide } = brandings.get(trainerId) ?? none
  return {
    logoKey,
    logoUrl: fileUrl(context, logoKey),
    primaryColor,
    welcomeMessage,
    photoGuide: photoGuide && {
      ...photoGuide,
      referenceImages: photoGuide.referenceImages
        .toSorted((a, b) => a.order - b.order)
        .map((image) => ({ ...image, url: fileUrl(context, image.key) })),
      videoUrl: fileUrl(context, photoGuide.videoKey),
    },
  }
}

export const routes = createRoutes()

routes.get('/trainers/me/branding', (context) =>
  context.json(brandingOf(context, signedInTrainer(context).id)),
)

routes.put('/trainers/me/branding', async (context) => {
  const { id } = signedInTrainer(context)
  brandings.put({ id, ...(await readBody(context, update)) })
  return context.body(null, 204)
})
