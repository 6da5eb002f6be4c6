/*
 * Serves the trainer's side of check-ins: reading a client's check-ins, filling one in for the
 * client and giving feedback. Rows are looked up by id first, and the client they belong to is
 * then checked against the caller. Days are counted by the client's calendar, so that lateness
 * doesn't depend on where the trainer is. Submissions share submitCheckIn with the client's own
 * route, while feedback is written to the row here.
 */
import * as z from 'zod'

import { PROGRESS_LIMITS } from '@/domain/figureLimits'

import { figure } from '../api/figure'
import { createRoutes, found, problem, readBody } from '../api/http'
import { ownClient, queriedClient, reachableClient } from '../api/ownClient'
import { clientToday } from '../api/request'
import { tellOfFeedback } from '../notifications/events'
import { girth } from '../progress/figures'
import { storageKey } from '../storage/keys'
import { FEEDBACK_MEDIA } from '../storage/rules'
import { checkFiles } from '../storage/uploads'
import { checkIns, latestFirst, openDueCheckIns, type CheckInRow } from './checkIns'
import { describeCheckIn } from './description'
import { submitCheckIn } from './reports'

/**
 * Fields may be left out, but not all of them: empty arrays count as missing too.
 */
const report = z
  .strictObject({
    weight: figure(PROGRESS_LIMITS.reportedWeight).optional(),
    photos: z.array(z.strictObject({ url: storageKey, poseId: z.int() })).optional(),
    measurements: z.array(girth).optional(),
  })
  .refine(
    ({ weight, photos, measurements }) => weight || photos?.length || measurements?.length,
    'Заполните хотя бы одно поле',
  )

/**
 * The text is trimmed before its length is checked, so spaces alone are refused and outer ones
 * aren't stored.
 */
const feedback = z.strictObject({
  text: z
    .string('Напишите фидбек')
    .trim()
    .min(1, 'Напишите фидбек')
    .max(4000, 'Фидбек — не больше 4000 символов'),
  mediaUrls: z.array(storageKey).max(5, 'Не больше 5 файлов').default([]),
})

const findCheckIn = (id: string): CheckInRow => found(checkIns.get(id), 'Чек-ин')

export const routes = createRoutes()

routes.get('/check-ins', (context) => {
  const client = queriedClient(context)
  const today = clientToday(context, client)
  // Opening comes before listing, so that a check-in whose window starts today is already in the
  // answer.
  openDueCheckIns(client, today)
  return context.json(latestFirst(client.id).map((row) => describeCheckIn(context, row, today)))
})

routes.get('/check-ins/:id', (context) => {
  const checkIn = findCheckIn(context.req.param('id'))
  // The client is needed for the date, and the lookup also ties the check-in to the caller.
  const client = ownClient(context, checkIn.clientId)
  return context.json(describeCheckIn(context, checkIn, clientToday(context, client)))
})

routes.post('/check-ins/:id/submit', async (context) => {
  const checkIn = findCheckIn(context.req.param('id'))
  const client = reachableClient(context, checkIn.clientId)
  const { weight, photos, measurements } = await readBody(context, report)
  if (checkIn.status !== 'pending') throw problem(409, { detail: 'Этот чек-ин уже закрыт' })
  const keys = photos?.map(({ url }) => url) ?? []
  checkFiles(context, keys, { categories: ['checkin-photo'], clientId: client.id })
  // Required fields of the template aren't enforced for the trainer. Videos and answers can't be
  // sent this way and are stored as empty.
  const data = {
    weight: weight ?? null,
    photos: photos ?? [],
    measurements: measurements ?? [],
    videos: [],
    answers: [],
  }
  submitCheckIn(client, checkIn, { by: 'trainer', data, date: clientToday(context, client) })
  return context.body(null, 204)
})

routes.post('/check-ins/:id/feedback', async (context) => {
  const checkIn = findCheckIn(context.req.param('id'))
  const client = reachableClient(context, checkIn.clientId)
  // A missed check-in passes, so the trainer can comment on one that was never sent.
  if (checkIn.status === 'pending') throw problem(409, { detail: 'Клиент ещё не отправил чек-ин' })
  const { text, mediaUrls } = await readBody(context, feedback)
  const { text: formerText, mediaUrls: formerMedia = [] } = checkIn.feedback ?? {}
  // Text and media must both match, the media in the same order. A repeat ends here without a
  // second notification, and feedback that was already viewed stays viewed.
  const isRepeated = text === formerText && mediaUrls.join() === formerMedia.join()
  if (isRepeated) return context.body(null, 204) // repeated after a lost answer
  checkFiles(context, mediaUrls, { categories: FEEDBACK_MEDIA, clientId: client.id })
  const givenOnUtc = new Date().toISOString()
  // Feedback doesn't turn a missed check-in into a reviewed one, as there is no report to review.
  // Changed feedback replaces the former and becomes unread again.
  checkIns.update(checkIn.id, {
    status: checkIn.status === 'missed' ? 'missed' : 'reviewed',
    feedback: { text, mediaUrls, givenOnUtc, viewedOnUtc: null },
  })
  tellOfFeedback(client, checkIn, text, givenOnUtc)
  return context.body(null, 204)
})
