/*
 * Serves a trainer's exercise library and the base catalogue over HTTP. Each handler first
 * establishes the signed-in trainer, directly or through the ownership check, then reads and
 * validates the input, and only then touches the table. Both lists share one search schema, one
 * matching function and one form of paging.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import {
  EQUIPMENT_TYPE_LABELS,
  MUSCLE_GROUP_LABELS,
  type ExercisePage,
  type SystemExercise,
} from '@/domain/exercise'

import { createRoutes, found, readBody, readQuery, type ApiContext } from '../api/http'
import { paging, takePage } from '../api/paging'
import { signedInTrainer } from '../api/people'
import { callerToday, fileUrl } from '../api/request'
import { deleteExercise, usageOf } from '../programs/programs'
import { nameOf, optionalText } from '../programs/routes/schemas'
import { storageKey } from '../storage/keys'
import { checkFiles } from '../storage/uploads'
import { baseCatalogue } from './catalogue'
import {
  cloneSystemExercise,
  describeExercise,
  exercises,
  findSystemExercise,
  libraryOf,
  type ExerciseRow,
} from './library'
import { matchesSearch } from './search'

/**
 * Query parameters arrive as texts, hence the coercion to numbers.
 */
const optionalId = z.coerce.number().int().optional()

/**
 * A muscle group given once arrives as a single text rather than an array, so "5" is wrapped into
 * [5]. Without the parameter the list is empty, which means no restriction.
 */
export const search = z.strictObject({
  ...paging(20, 50),
  searchTerm: z.string().default(''),
  muscleGroupIds: z
    .union([z.array(z.coerce.number()), z.coerce.number().transform((id) => [id])])
    .default([]),
  equipmentTypeId: optionalId,
  exerciseTypeId: optionalId,
})

/**
 * What a trainer may edit. Unknown keys are rejected, and repeated muscle groups are merged: [2,
 * 2, 5] is stored as [2, 5].
 */
const content = z.strictObject({
  name: nameOf('упражнения'),
  videoUrl: optionalText(2000, 'Ссылка на видео слишком длинная'),
  videoKey: storageKey.nullable(),
  description: optionalText(5000, 'Описание — не больше 5000 символов'),
  muscleGroupIds: z
    .array(z.number().refine((id) => id in MUSCLE_GROUP_LABELS, 'Такой мышечной группы нет'))
    .transform((ids) => [...new Set(ids)]),
  equipmentTypeId: z
    .number()
    .refine((id) => id in EQUIPMENT_TYPE_LABELS, 'Такого инвентаря нет')
    .nullable(),
})

/**
 * The type is accepted only on creation. An update that contains it fails validation, because the
 * schema above is strict.
 */
const newExercise = content.extend({
  exerciseTypeId: z.literal([1, 2, 3], 'Выберите тип упражнения'),
})

/** An exercise of the signed-in trainer's library. */
export function ownExercise(context: ApiContext, id: string): ExerciseRow {
  const trainer = signedInTrainer(context)
  const exercise = exercises.get(id)
  // Missing, deleted and other trainers' exercises all end up as undefined, so the answer doesn't
  // reveal which case it was.
  const isOwn = exercise?.trainerId === trainer.id && !exercise.isDeleted
  return found(isOwn ? exercise : undefined, 'Упражнение')
}

export const routes = createRoutes()

routes.get('/exercises', (context) => {
  const trainer = signedInTrainer(context)
  const query = readQuery(context, search)
  // Rows are described before they are filtered, since the search needs muscle groups as objects,
  // and rows have only their ids. The total counts all matches, not just the page.
  const matching = libraryOf(trainer.id)
    .map((exercise) => describeExercise(exercise, (key) => fileUrl(context, key)))
    .filter((exercise) => matchesSearch(exercise, query))
  return context.json({
    items: takePage(matching, query),
    totalCount: matching.length,
    pageSize: query.pageSize,
  })
})

routes.post('/exercises', async (context) => {
  const trainer = signedInTrainer(context)
  const entered = await readBody(context, newExercise)
  // Runs before the row is written, so a video key that fails the check leaves no exercise behind.
  checkFiles(context, [entered.videoKey], { categories: ['exercise-video'] })
  // The entered fields are spread after id and trainerId and would override them; the strict
  // schema keeps such keys out.
  const { id } = exercises.put({
    id: randomUUID(),
    trainerId: trainer.id,
    ...entered,
    systemExerciseId: null,
    isDeleted: false,
    createdOnUtc: new Date().toISOString(),
  })
  return context.json(id, 201)
})

routes.put('/exercises/:id', async (context) => {
  const { id, videoKey } = ownExercise(context, context.req.param('id'))
  const entered = await readBody(context, content)
  // Also passes the key that the exercise has now, as an update may leave the video unchanged.
  checkFiles(context, [entered.videoKey], { categories: ['exercise-video'], former: [videoKey] })
  exercises.update(id, entered)
  return context.body(null, 204)
})

routes.get('/exercises/:id/usage', (context) => {
  const { id } = ownExercise(context, context.req.param('id'))
  return context.json(usageOf(id, callerToday(context)))
})

routes.delete('/exercises/:id', (context) => {
  deleteExercise(ownExercise(context, context.req.param('id')).id)
  return context.body(null, 204)
})

routes.get('/system-exercises', (context) => {
  // The result isn't needed, as the catalogue is the same for everyone; the call only requires a
  // signed-in trainer.
  signedInTrainer(context)
  const query = readQuery(context, search)
  const matching = baseCatalogue.filter((exercise) => matchesSearch(exercise, query))
  const answer: ExercisePage<SystemExercise> = {
    items: takePage(matching, query),
    totalCount: matching.length,
    pageSize: query.pageSize,
  }
  return context.json(answer)
})

routes.post('/system-exercises/:id/clone', (context) => {
  const trainer = signedInTrainer(context)
  const base = found(findSystemExercise(context.req.param('id')), 'Упражнение')
  // The id is random, so cloning the same exercise twice gives two separate rows.
  const clone = { id: randomUUID(), trainerId: trainer.id, createdOnUtc: new Date().toISOString() }
  return context.json(cloneSystemExercise(base, clone).id, 201)
})
