/*
 * Stores a trainer's feedback on a result and tells the client about it. The result leads to its
 * program, whose access check decides whether the caller may answer. The files are checked before
 * the row is updated, and the notification comes last.
 */
import * as z from 'zod'

import { createRoutes, found, readBody } from '../api/http'
import { tellOfAnswer } from '../notifications/events'
import { editableProgram } from '../programs/routes/plans'
import { storageKey } from '../storage/keys'
import { FEEDBACK_MEDIA } from '../storage/rules'
import { checkFiles } from '../storage/uploads'
import { athleteOf } from './areas'
import { nameOf } from './daySummary'
import { results } from './results'

/**
 * The text is trimmed before its length is checked, so blanks alone are refused.
 */
const feedback = z.strictObject({
  text: z.string().trim().min(1, 'Напишите фидбек').max(2000, 'Фидбек — не больше 2000 символов'),
  mediaUrls: z.array(storageKey).max(5, 'Не больше 5 файлов').optional(),
})

export const routes = createRoutes()

/** A request without media keeps the earlier ones. */
routes.put('/workout-results/:id/feedback', async (context) => {
  const result = found(results.get(context.req.param('id')), 'Результат')
  const program = editableProgram(context, result.programId)
  // Only a missing list falls back to the earlier files; an empty list replaces them.
  const { text, mediaUrls = result.feedback?.mediaUrls } = await readBody(context, feedback)
  const answer = { text, ...(mediaUrls && { mediaUrls }) }
  // Comparing JSON works because the stored feedback was built with the same key order. Sending
  // the same answer twice neither moves answeredOnUtc nor notifies the client again.
  const isSentAgain = JSON.stringify(answer) === JSON.stringify(result.feedback)
  if (isSentAgain) return context.body(null, 204)

  checkFiles(context, mediaUrls ?? [], {
    categories: FEEDBACK_MEDIA,
    clientId: program.clientId,
    former: result.feedback?.mediaUrls,
  })
  const answeredOnUtc = new Date().toISOString()
  results.update(result.id, { feedback: answer, answeredOnUtc })
  const client = athleteOf(program)
  if (client) tellOfAnswer(client, result, nameOf(result.exerciseId), answeredOnUtc)
  return context.body(null, 204)
})
