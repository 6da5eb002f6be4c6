/*
 * Lets trainers manage their questionnaire templates and read a client's answers. A body passes
 * the template schema before it is stored, so questions are saved trimmed and sorted. Routes for a
 * single template go through findTemplate, which limits them to the trainer's own. Answers are
 * read from a separate table and don't depend on the templates.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import {
  QUESTION_TYPE_LABELS,
  type QuestionnaireResponses,
  type QuestionnaireTemplate,
  type QuestionnaireTemplateSummary,
} from '@/domain/questionnaire'

import { createRoutes, found, readBody, type ApiContext } from '../api/http'
import { ownClient } from '../api/ownClient'
import { signedInTrainer } from '../api/people'
import { fileUrl } from '../api/request'
import {
  questionnaireResponses,
  questionnaireTemplates,
  registrationPhotos,
  type QuestionnaireTemplateRow,
} from './questionnaires'

/**
 * The first message serves both for an absent value and for an empty one. Trimming comes before
 * the checks, so spaces alone are refused and don't count towards the length.
 */
const text = (missing: string, longest: number) =>
  z.string(missing).trim().min(1, missing).max(longest, `Не больше ${longest} символов`)

const question = z.strictObject({
  text: text('Введите текст вопроса', 500),
  typeId: z
    .number('Выберите тип вопроса')
    .refine((id) => id in QUESTION_TYPE_LABELS, 'Выберите тип вопроса'),
  order: z.int().min(1),
  required: z.boolean(),
  options: z.array(text('Введите вариант', 200)).optional(),
})

/**
 * Order numbers may have gaps or repeat: 5, 2, 2 is sorted to 2, 2, 5, and equal ones keep the
 * sequence in which they were sent.
 */
const template = z.strictObject({
  name: text('Введите название', 200),
  questions: z
    .array(question, 'Добавьте хотя бы один вопрос')
    .min(1, 'Добавьте хотя бы один вопрос')
    .transform((questions) => questions.sort((a, b) => a.order - b.order)),
})

function findTemplate(context: ApiContext): QuestionnaireTemplateRow {
  const row = questionnaireTemplates.get(context.req.param('id') ?? '')
  const isOwn = row?.trainerId === signedInTrainer(context).id
  // Another trainer's template is reported just like a missing one.
  return found(isOwn ? row : undefined, 'Шаблон анкеты')
}

export const routes = createRoutes()

routes.get('/questionnaires/templates', (context) => {
  const trainer = signedInTrainer(context)
  const own = questionnaireTemplates.filter(({ trainerId }) => trainerId === trainer.id)
  const summaries = own.map(({ id, name, createdOnUtc, questions }) => ({
    id,
    name,
    createdOnUtc,
    questionCount: questions.length,
  }))
  return context.json<QuestionnaireTemplateSummary[]>(summaries)
})

routes.get('/questionnaires/templates/:id', (context) => {
  const { id, name, questions } = findTemplate(context)
  return context.json<QuestionnaireTemplate>({ id, name, questions })
})

routes.post('/questionnaires/templates', async (context) => {
  const trainerId = signedInTrainer(context).id
  const content = await readBody(context, template)
  const createdOnUtc = new Date().toISOString()
  // The content is spread last but can't replace the id or the owner, because the strict schema
  // lets only name and questions through.
  const row = questionnaireTemplates.put({ id: randomUUID(), trainerId, createdOnUtc, ...content })
  return context.json(row.id, 201)
})

routes.put('/questionnaires/templates/:id', async (context) => {
  const { id } = findTemplate(context)
  // Replaces the name and the whole list of questions; the owner and the creation time stay.
  questionnaireTemplates.update(id, await readBody(context, template))
  return context.body(null, 204)
})

/** Deletes the template only: clients' answers stay. */
routes.delete('/questionnaires/templates/:id', (context) => {
  questionnaireTemplates.remove(findTemplate(context).id)
  return context.body(null, 204)
})

routes.get('/questionnaires/responses/client/:clientId', (context) => {
  const { id: clientId } = ownClient(context, context.req.param('clientId'))
  // Newest first: the times are compared as text, with b before a.
  const responses = questionnaireResponses
    .filter((response) => response.clientId === clientId)
    .sort((a, b) => b.submittedOnUtc.localeCompare(a.submittedOnUtc))
    .map(({ submittedOnUtc, answers }) => ({ submittedOnUtc, answers }))
  // The photos' row has the client's id as its own. A client without one gets an empty list.
  const { storageKeys = [] } = registrationPhotos.get(clientId) ?? {}
  const onboardingPhotoUrls = storageKeys.map((key) => fileUrl(context, key))
  return context.json<QuestionnaireResponses>({ responses, onboardingPhotoUrls })
})
