/*
 * Accepts a letter from a signed-in trainer and stores it under a new random id. The body is
 * parsed by the schema first, the screenshot key is checked next, and the row is written last.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { createRoutes, readBody } from '../api/http'
import { signedInTrainer } from '../api/people'
import { storageKey } from '../storage/keys'
import { checkFiles } from '../storage/uploads'
import { table, type Row } from '../store'

/**
 * Lengths count after trimming, so a subject of spaces alone is refused; leaving it out takes an
 * explicit null.
 */
const letter = z.strictObject({
  subject: z.string().trim().min(1).max(200, 'Тема слишком длинная').nullable(),
  message: z.string().trim().min(1, 'Напишите сообщение').max(5000, 'Сообщение слишком длинное'),
  screenshotKey: storageKey.nullable(),
})

/** Feedback to the operator. Stored, but not shown anywhere. */
const letters = table<z.output<typeof letter> & Row & { trainerId: string }>('feedbackLetters')

export const routes = createRoutes()

routes.post('/feedback', async (context) => {
  const { id: trainerId } = signedInTrainer(context)
  const entered = await readBody(context, letter)
  checkFiles(context, [entered.screenshotKey], { categories: ['screenshot'] })
  letters.put({ id: randomUUID(), trainerId, ...entered })
  return context.body(null, 204)
})
