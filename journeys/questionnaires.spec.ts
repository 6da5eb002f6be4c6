/*
 * Checks over the API that a questionnaire template can be read and changed by the trainer who
 * made it but not by another, and that a client's answers are open to their own trainer alone of
 * the two. The template is created, tried by the stranger and only then deleted, since a 404 for
 * the stranger says something only while the template exists.
 */
import { expect } from '@playwright/test'

import type { QuestionnaireResponses, QuestionnaireTemplate } from '@/domain/questionnaire'

import { findClient, readBody, statusOf } from './support/answers'
import { test } from './support/signedIn'

test('a questionnaire belongs to its trainer, and answers outlive it', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const stranger = await signIn('trainer2')
  const question = { text: ' Цель ', typeId: 3, order: 2, required: true, options: ['Сила'] }
  // The questions are given in reverse: 'Цель' has order 2 and 'Опыт' order 1. Reading them back
  // must give them by `order`, with the spaces around the text gone.
  const content = { name: 'Старт', questions: [question, { ...question, text: 'Опыт', order: 1 }] }
  const create = (body: object) => trainer.post('questionnaires/templates', body)
  expect(await statusOf(create({ ...content, questions: [] }))).toBe(400)
  const path = `questionnaires/templates/${await readBody<string>(create(content))}`
  expect(await readBody<QuestionnaireTemplate>(trainer.get(path))).toMatchObject({
    name: 'Старт',
    questions: [{ text: 'Опыт' }, { text: 'Цель', options: ['Сила'] }],
  })
  expect(await statusOf(stranger.get(path))).toBe(404)
  expect(await statusOf(stranger.put(path, content))).toBe(404)
  expect(await statusOf(trainer.delete(path))).toBe(204)
  expect(await statusOf(trainer.get(path))).toBe(404)

  const anna = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const answers = `questionnaires/responses/client/${anna}`
  expect(await readBody<QuestionnaireResponses>(trainer.get(answers))).toMatchObject({
    responses: [{ answers: expect.any(Array) }],
    onboardingPhotoUrls: [1, 2, 3].map((pose) => expect.stringContaining(`-${pose}-`)),
  })
  expect(await statusOf(stranger.get(answers))).toBe(404)
})
