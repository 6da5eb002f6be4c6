/*
 * Serves the sign-up form that a client opens by a trainer's link, takes its photos one by one and
 * then the completed form. Each handler first finds the link by the code in the path, which
 * answers 404 for an unknown code. Photos are kept under the attempt's id, and the submitted form
 * has to name the same id to claim them.
 */
import * as z from 'zod'

import type { PublicOnboardingForm } from '@/domain/onboarding'

import { createRoutes, readBody, readForm } from '../api/http'
import { publicBrandingOf } from '../trainers/branding'
import { findErrorCode, findLink, refuseInvalid } from './links'
import { keepPhoto } from './photos'
import { questionsOf } from './questions'
import { refuseRegistered, register, registration, uploadAttemptId, uploadSlot } from './register'

/**
 * Form fields arrive as text, so the slot becomes a number before it is compared with the allowed
 * ones.
 */
const photoUpload = z.strictObject({
  uploadAttemptId,
  uploadSlot: z.coerce.number().pipe(uploadSlot),
  file: z.instanceof(File, { message: 'Выберите фото' }),
})

/** Requests without a sign-in: the link's code gives access. */
export const publicRoutes = createRoutes()

publicRoutes.get('/public/onboarding/:code', (context) => {
  const link = findLink(context)
  const { photoGuide, ...branding } = publicBrandingOf(context, link.trainerId)
  const errorCode = findErrorCode(link)
  // A link that no longer works still gets a normal answer with the trainer's branding and the
  // error code, but without questions or photo guide.
  const isValid = errorCode === undefined
  return context.json<PublicOnboardingForm>({
    isValid,
    errorCode,
    ...branding,
    questions: isValid ? questionsOf(link.questionnaireTemplateId) : [],
    photoGuide: isValid ? photoGuide : null,
  })
})

publicRoutes.post('/public/onboarding/:code/upload-photo', async (context) => {
  const link = findLink(context)
  const { uploadAttemptId, uploadSlot, file } = await readForm(context, photoUpload)
  // Checked before the link, so that a finished attempt is reported as such even if it has used up
  // the link.
  refuseRegistered(uploadAttemptId)
  refuseInvalid(link)
  const attempt = { linkId: link.id, uploadAttemptId }
  return context.text(keepPhoto(attempt, uploadSlot, await file.arrayBuffer()))
})

publicRoutes.post('/public/onboarding/:code/submit', async (context) => {
  const link = findLink(context)
  return context.json(register(link, await readBody(context, registration)), 201)
})
