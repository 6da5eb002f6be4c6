import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { createRoutes, readBody } from '../api/http'
import { signedInTrainer } from '../api/people'
import { imageKey } from '../storage/keys'
import { table, type Row } from '../store'

const letter = z.object({
  subject: z.string().trim().min(1).max(200, 'Тема слишком длинная').nullable(),
  message: z.string().trim().min(1, 'Напишите сообщение').max(5000, 'Сообщение слишком длинное'),
  screenshotKey: imageKey.nullable(),
})

/** Feedback to the operator. Stored, but not shown anywhere. */
const letters = table<z.output<typeof letter> & Row & { trainerId: string }>('feedbackLetters')

export const routes = createRoutes()

routes.post('/feedback', async (context) => {
  const { id: trainerId } = signedInTrainer(context)
  letters.put({ id: randomUUID(), trainerId, ...(await readBody(context, letter)) })
  return context.body(null, 204)
})
