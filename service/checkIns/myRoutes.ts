/*
 * Serves the signed-in client's own check-ins: reading them, submitting one and marking feedback
 * as viewed. Both reads first open the check-ins whose window has come by the client's today, then
 * describe the rows for that day. A submission passes the checks of ownership, body, status,
 * required fields and files before submitCheckIn changes the row. Routes with an id find their row
 * through findOwn.
 */
import * as z from 'zod'

import type { CheckinData } from '@/domain/checkin'
import { CheckInMetricType } from '@/domain/checkin'

import { createRoutes, found, problem, readBody, type ApiContext } from '../api/http'
import { sendingClient } from '../api/ownClient'
import { signedInClient } from '../api/people'
import { callerToday } from '../api/request'
import { girth, weight } from '../progress/figures'
import { storageKey } from '../storage/keys'
import { checkFiles } from '../storage/uploads'
import { checkIns, latestFirst, openDueCheckIns, type CheckInRow } from './checkIns'
import { describeCheckIn } from './description'
import { submitCheckIn } from './reports'

/**
 * The check trims, but the text is kept as typed, so outer spaces count towards the 4000
 * characters.
 */
const answerText = z
  .string('Напишите ответ')
  .refine((text) => text.trim() !== '', 'Напишите ответ')
  .max(4000, 'Ответ — не больше 4000 символов')

/**
 * A section left empty has to be sent as null: min(1) refuses an empty array. The submit route
 * then turns these nulls into empty arrays, while weight stays null.
 */
const report = z.strictObject({
  weight: weight.nullable(),
  measurements: z.array(girth).min(1).nullable(),
  photos: z
    .array(z.strictObject({ url: storageKey, poseId: z.int('Выберите ракурс') }))
    .min(1)
    .nullable(),
  answers: z
    .array(z.strictObject({ questionId: z.string(), answerText }))
    .min(1)
    .nullable(),
  videos: z
    .array(z.strictObject({ url: storageKey }))
    .min(1)
    .max(2, 'Не больше 2 видео')
    .nullable(),
})

/**
 * Types other than these four count as questions and need an answer with the field's own id. Blank
 * answers don't get this far, since the body's schema refuses them.
 */
function isFilledIn(typeId: number, questionId: string, data: CheckinData): boolean {
  const { Weight, Measurements, Photo, Video } = CheckInMetricType
  if (typeId === Weight) return data.weight !== null
  if (typeId === Measurements) return data.measurements.length > 0
  if (typeId === Photo) return data.photos.length > 0
  if (typeId === Video) return data.videos.length > 0
  return data.answers.some((answer) => answer.questionId === questionId)
}

function refuseIncomplete({ template }: CheckInRow, data: CheckinData): void {
  const { fields = [], measurementPointIds = [] } = template ?? {}
  const { Measurements } = CheckInMetricType
  const missing = fields.filter(({ id, typeId, required }) => {
    // A measurements field without points gives the client nothing to enter, so requiring it would
    // make the check-in impossible to submit.
    const canBeFilledIn = typeId !== Measurements || measurementPointIds.length > 0
    return required && canBeFilledIn && !isFilledIn(typeId, id, data)
  })
  if (missing.length > 0) {
    const labels = missing.map(({ label }) => `«${label}»`).join(', ')
    throw problem(400, { detail: `Заполните обязательные поля: ${labels}` })
  }
  // Without a template there are no fields to require, so the weight is the one thing asked for.
  // The next check then refuses any answer, because no question is known.
  if (!template && data.weight === null) throw problem(400, { detail: 'Введите вес' })
  const unknown = data.answers.some(({ questionId }) => !fields.some(({ id }) => id === questionId))
  if (unknown) throw problem(400, { detail: 'В этом чек-ине нет такого вопроса' })
}

/**
 * Another client's check-in is treated like one that doesn't exist, so the answer doesn't reveal
 * that the id is in use.
 */
function findOwn(context: ApiContext, id: string): CheckInRow {
  const checkIn = checkIns.get(id)
  return found(checkIn?.clientId === signedInClient(context).id ? checkIn : undefined, 'Чек-ин')
}

export const routes = createRoutes()

routes.get('/my/check-ins', (context) => {
  const client = signedInClient(context)
  const today = callerToday(context)
  openDueCheckIns(client, today)
  return context.json(latestFirst(client.id).map((row) => describeCheckIn(context, row, today)))
})

routes.get('/my/check-ins/:id', (context) => {
  const today = callerToday(context)
  openDueCheckIns(signedInClient(context), today)
  return context.json(describeCheckIn(context, findOwn(context, context.req.param('id')), today))
})

routes.post('/my/check-ins/:id/submit', async (context) => {
  const client = sendingClient(context)
  const checkIn = findOwn(context, context.req.param('id'))
  const { measurements, photos, answers, videos, ...figures } = await readBody(context, report)
  const data: CheckinData = {
    ...figures,
    measurements: measurements ?? [],
    photos: photos ?? [],
    answers: answers ?? [],
    videos: videos ?? [],
  }
  if (checkIn.status !== 'pending') throw problem(409, { detail: 'Этот чек-ин уже закрыт' })
  refuseIncomplete(checkIn, data)
  const urlsOf = (files: readonly { url: string }[]) => files.map(({ url }) => url)
  const clientId = client.id
  checkFiles(context, urlsOf(data.photos), { categories: ['checkin-photo'], clientId })
  checkFiles(context, urlsOf(data.videos), { categories: ['checkin-video'], clientId })
  // No time is passed as at, so the figures reach the client's progress a few seconds later,
  // through copyReports.
  submitCheckIn(client, checkIn, { by: 'client', data, date: callerToday(context) })
  return context.body(null, 204)
})

routes.post('/my/check-ins/:id/view-feedback', (context) => {
  const { id, feedback } = findOwn(context, context.req.param('id'))
  // The first viewing sets the time and later calls leave it as it is. New feedback from the
  // trainer starts with null again.
  if (feedback && !feedback.viewedOnUtc) {
    checkIns.update(id, { feedback: { ...feedback, viewedOnUtc: new Date().toISOString() } })
  }
  return context.body(null, 204)
})
