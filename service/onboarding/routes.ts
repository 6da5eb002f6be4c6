/*
 * Lets a signed-in trainer see and archive the setup checklist and manage sign-up links. Each
 * handler takes the trainer from the request, never from its input, and reads or changes only that
 * trainer's rows. Links are created and deactivated here, but there is no route to edit one.
 */
import * as z from 'zod'

import { LINK_USES_LIMITS } from '@/domain/figureLimits'
import { LINK_EXPIRY_OPTIONS, LONGEST_LINK_TITLE } from '@/domain/onboarding'

import { figure } from '../api/figure'
import { createRoutes, found, readBody, type ApiContext } from '../api/http'
import { signedInTrainer } from '../api/people'
import { trainers } from '../people'
import { questionnaireTemplates } from '../questionnaires/questionnaires'
import { describeProgress } from './checklist'
import { addLink, describeLink, onboardingLinks, type OnboardingLinkRow } from './links'

/**
 * A missing title becomes an empty string here and null when the link is stored. The allowed
 * periods are the keys of `LINK_EXPIRY_OPTIONS`, which `in` compares with the number as text.
 */
const newLink = z.strictObject({
  title: z.string().trim().max(LONGEST_LINK_TITLE, 'Название слишком длинное').default(''),
  questionnaireTemplateId: z.string().optional(),
  maxUses: figure(LINK_USES_LIMITS).optional(),
  expiryDays: z.number().refine((days) => days in LINK_EXPIRY_OPTIONS, 'Выберите срок действия'),
})

/**
 * Another trainer's link is handled exactly like one that doesn't exist, so the answer doesn't
 * reveal that the id is in use.
 */
function ownLink(context: ApiContext): OnboardingLinkRow {
  const trainer = signedInTrainer(context)
  const link = onboardingLinks.get(context.req.param('id') ?? '')
  return found(link?.trainerId === trainer.id ? link : undefined, 'Ссылка')
}

export const routes = createRoutes()

routes.get('/onboarding/progress', (context) =>
  context.json(describeProgress(signedInTrainer(context))),
)

// Archives the checklist whatever the percentage; from then on the progress is reported as
// completed, even with open steps.
routes.post('/onboarding/complete', (context) => {
  trainers.update(signedInTrainer(context).id, { isChecklistArchived: true })
  return context.body(null, 204)
})

/** Lists the trainer's links, newest first. */
routes.get('/onboarding-links', (context) => {
  const trainer = signedInTrainer(context)
  // The dates are ISO strings of one format in UTC, so comparing them as text orders them by time.
  const links = onboardingLinks
    .filter(({ trainerId }) => trainerId === trainer.id)
    .sort((a, b) => b.createdOnUtc.localeCompare(a.createdOnUtc))
  return context.json(links.map(describeLink))
})

routes.get('/onboarding-links/:id', (context) => context.json(describeLink(ownLink(context))))

routes.post('/onboarding-links', async (context) => {
  const { id: trainerId } = signedInTrainer(context)
  const { title, questionnaireTemplateId, maxUses, expiryDays } = await readBody(context, newLink)
  // Checked before the link is added, so that a link can't show clients the questionnaire of
  // another trainer.
  if (questionnaireTemplateId) {
    const template = questionnaireTemplates.get(questionnaireTemplateId)
    found(template?.trainerId === trainerId ? template : undefined, 'Шаблон анкеты')
  }
  // `||` also turns an empty title into null, while `??` replaces only a missing limit.
  const link = addLink({
    trainerId,
    title: title || null,
    questionnaireTemplateId: questionnaireTemplateId || null,
    maxUses: maxUses ?? null,
    expiryDays,
  })
  return context.json(describeLink(link), 201)
})

// The row stays, so the link remains in the trainer's list as deactivated and its code leads to a
// refusal rather than a 404. Repeating the request changes nothing.
routes.delete('/onboarding-links/:id', (context) => {
  onboardingLinks.update(ownLink(context).id, { isDeactivated: true })
  return context.body(null, 204)
})
