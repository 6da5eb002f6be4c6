/*
 * These routes let a signed-in trainer list, read, create, edit and delete check-in templates.
 * Routes with an id in the path go through findTemplate, so another trainer's template gets the
 * same answer as a missing one. Bodies are checked by the zod schemas below before a row is
 * written. Fields and measurement points are edited by separate routes, which replace the whole
 * list instead of merging into it.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import {
  CHECK_IN_FREQUENCY_LABELS,
  CHECK_IN_METRIC_LABELS,
  type CheckinTemplate,
  type CheckinTemplateField,
  type CheckinTemplateSummary,
} from '@/domain/checkin'
import { MEASUREMENT_LABELS } from '@/domain/progress'

import { createRoutes, found, readBody, type ApiContext } from '../api/http'
import { signedInTrainer } from '../api/people'
import { checkInSchedules, checkInTemplates, type CheckInTemplateRow } from './checkIns'

const name = z
  .string('Введите название')
  .trim()
  .min(1, 'Введите название')
  .max(200, 'Название — не больше 200 символов')

/**
 * The in operator tests the id as a property key, so a number without a label, such as 1.5, is
 * refused with no separate integer check. Orders need not be unique or without gaps, because
 * withIds only sorts by them.
 */
const fields = z
  .array(
    z.strictObject({
      label: name,
      typeId: z
        .number('Выберите тип поля')
        .refine((id) => id in CHECK_IN_METRIC_LABELS, 'Выберите тип поля'),
      order: z.int().min(1),
      required: z.boolean(),
    }),
    'Добавьте хотя бы одно поле',
  )
  .min(1, 'Добавьте хотя бы одно поле')

/**
 * Unlike the fields, this list may be empty: a template can do without measurement points.
 */
const points = z.array(
  z
    .number('Такой точки замера нет')
    .refine((id) => id in MEASUREMENT_LABELS, 'Такой точки замера нет'),
)

/** Gives all fields new ids at each change, since existing answers refer to the former fields. */
const withIds = (fields: Omit<CheckinTemplateField, 'id'>[]): CheckinTemplateField[] =>
  fields.map((field) => ({ id: randomUUID(), ...field })).sort((a, b) => a.order - b.order)

const asPoints = (pointIds: number[]): CheckinTemplate['measurementPoints'] =>
  pointIds.map((pointId) => ({ pointId }))

/**
 * For an unknown id, template?.trainerId is undefined and never equals the trainer's id, so
 * missing and foreign templates take the same path into found.
 */
function findTemplate(context: ApiContext, id: string): CheckInTemplateRow {
  const template = checkInTemplates.get(id)
  const isOwn = template?.trainerId === signedInTrainer(context).id
  return found(isOwn ? template : undefined, 'Шаблон чек-ина')
}

/** The most frequent schedule of this template. */
function usualFrequency(templateId: string): string | undefined {
  // The map yields a new array, so the in-place sort below doesn't reorder the stored schedules.
  const frequencies = checkInSchedules
    .filter((schedule) => schedule.templateId === templateId)
    .map(({ frequencyId }) => frequencyId)
  const countOf = (id: number): number => frequencies.filter((other) => other === id).length
  // For the frequencies 1, 2, 2 the counts are 1 and 2, so 2 comes first. The sort is stable: on a
  // tie, the frequency of the earlier schedule wins.
  const [usual] = frequencies.sort((a, b) => countOf(b) - countOf(a))
  // Without schedules the list is empty and the result is undefined, which leaves
  // scheduleFrequencyName out of the JSON of the summary.
  return usual === undefined ? undefined : CHECK_IN_FREQUENCY_LABELS[usual]
}

export const routes = createRoutes()

routes.get('/check-in-templates', (context) => {
  const trainer = signedInTrainer(context)
  const own = checkInTemplates.filter(({ trainerId }) => trainerId === trainer.id)
  const summaries = own.map(({ id, name, createdOnUtc, fields }): CheckinTemplateSummary => {
    const scheduleFrequencyName = usualFrequency(id)
    return { id, name, createdOnUtc, fieldCount: fields.length, scheduleFrequencyName }
  })
  return context.json(summaries)
})

routes.get('/check-in-templates/:id', (context) => {
  const row = findTemplate(context, context.req.param('id'))
  // Only the chosen properties are sent, so the trainer's id and the creation time stay out of the
  // answer.
  const { id, name, fields, measurementPoints } = row
  return context.json<CheckinTemplate>({ id, name, fields, measurementPoints })
})

routes.post('/check-in-templates', async (context) => {
  const trainerId = signedInTrainer(context).id
  const body = await readBody(
    context,
    z.strictObject({ name, fields, measurementPointIds: points }),
  )
  const { id } = checkInTemplates.put({
    id: randomUUID(),
    trainerId,
    name: body.name,
    fields: withIds(body.fields),
    measurementPoints: asPoints(body.measurementPointIds),
    createdOnUtc: new Date().toISOString(),
  })
  return context.json(id, 201)
})

routes.put('/check-in-templates/:id/fields', async (context) => {
  const { id } = findTemplate(context, context.req.param('id'))
  // The template is looked up before the body is read, so a wrong id is reported even if the body
  // is invalid too.
  const body = await readBody(context, z.strictObject({ fields }))
  checkInTemplates.update(id, { fields: withIds(body.fields) })
  return context.body(null, 204)
})

routes.put('/check-in-templates/:id/measurement-points', async (context) => {
  const { id } = findTemplate(context, context.req.param('id'))
  // The key here is measurementPoints, but measurementPointIds on creation. Both hold plain
  // numbers, and the strict objects refuse the other route's key.
  const body = await readBody(context, z.strictObject({ measurementPoints: points }))
  checkInTemplates.update(id, { measurementPoints: asPoints(body.measurementPoints) })
  return context.body(null, 204)
})

/** Clients stay assigned to the deleted template. Their next check-ins only ask for the weight. */
routes.delete('/check-in-templates/:id', (context) => {
  checkInTemplates.remove(findTemplate(context, context.req.param('id')).id)
  return context.body(null, 204)
})
