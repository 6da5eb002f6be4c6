/*
 * Lets a signed-in trainer read and replace their branding. An update passes the schema, then the
 * file checks, and only then is stored. It contains the complete branding: a field to be cleared
 * is sent as null, not left out.
 */
import * as z from 'zod'

import type { TrainerBrandingUpdate } from '@/domain/trainer'

import { createRoutes, readBody, type ApiContext } from '../api/http'
import { signedInTrainer } from '../api/people'
import { storageKey } from '../storage/keys'
import { checkFiles } from '../storage/uploads'
import { brandingOf } from './branding'
import { brandings } from './settings'

/**
 * Orders need be neither consecutive nor distinct: brandingOf sorts by them, and images with equal
 * orders keep the sequence in which they were sent.
 */
const photoGuide = z.strictObject({
  instructions: z.string().max(2000, 'Инструкция — не больше 2000 символов').nullable(),
  referenceImages: z
    .array(z.strictObject({ key: storageKey, order: z.int().min(0) }))
    .max(6, 'Максимум 6 изображений'),
  videoKey: storageKey.nullable(),
})

/**
 * Colours have three or six hex digits in either case: #fff and #C96442 pass, #ffff doesn't.
 */
const update: z.ZodType<TrainerBrandingUpdate> = z.strictObject({
  logoKey: storageKey.nullable(),
  primaryColor: z
    .string()
    .regex(/^#([0-9a-f]{3}|[0-9a-f]{6})$/i, 'Цвет — в виде #c96442')
    .nullable(),
  welcomeMessage: z.string().max(500, 'Приветствие — не больше 500 символов').nullable(),
  photoGuide: photoGuide.nullable(),
})

/**
 * Each kind of file is checked against its own category, together with the keys that the former
 * branding had in the same place.
 */
function refuseForeignFiles(
  context: ApiContext,
  { logoKey, photoGuide }: TrainerBrandingUpdate,
  former?: TrainerBrandingUpdate,
): void {
  // A missing or null guide counts as one without images.
  const imagesOf = (guide?: TrainerBrandingUpdate['photoGuide']): string[] =>
    guide?.referenceImages.map(({ key }) => key) ?? []
  checkFiles(context, [logoKey], { categories: ['logo'], former: [former?.logoKey] })
  checkFiles(context, imagesOf(photoGuide), {
    categories: ['photo-guide-image'],
    former: imagesOf(former?.photoGuide),
  })
  checkFiles(context, [photoGuide?.videoKey ?? null], {
    categories: ['photo-guide-video'],
    former: [former?.photoGuide?.videoKey],
  })
}

export const routes = createRoutes()

routes.get('/trainers/me/branding', (context) =>
  context.json(brandingOf(context, signedInTrainer(context).id)),
)

routes.put('/trainers/me/branding', async (context) => {
  const { id } = signedInTrainer(context)
  const entered = await readBody(context, update)
  // Must come before put, while the table still has the former row to compare with.
  refuseForeignFiles(context, entered, brandings.get(id))
  brandings.put({ id, ...entered })
  return context.body(null, 204)
})
