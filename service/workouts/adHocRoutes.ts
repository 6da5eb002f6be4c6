/*
 * Records a client's free replacement of a planned exercise, and deletes it again. Every
 * submission carries an operation id under which its outcome is kept, so a repeated request is
 * recognised and a client can ask later what became of it. Deleting a result keeps the operation
 * and marks it as deleted.
 */
import * as z from 'zod'

import type { AdHocOperationStatus } from '@/domain/workout'

import { createRoutes, found, problem, readBody } from '../api/http'
import { sendingClient } from '../api/ownClient'
import { signedInClient } from '../api/people'
import { table } from '../store'
import { ofClient } from './areas'
import { findFreeExercise } from './freedom'
import { typeOf } from './measures'
import { asPlanned, createResult, followNews } from './resultRoutes'
import { results } from './results'
import { record } from './writes'

interface OperationRow extends AdHocOperationStatus {
  /** Contains the client's id, so that operations of different clients can't collide. */
  id: string
  /**
   * Goes from Applied to Deleted and not back.
   */
  state: 'Applied' | 'Deleted'
  workoutResultId: string
}

const operations = table<OperationRow>('adHocOperations')

/**
 * The exercise is named by source and id here, and turned into one of two result fields by the
 * route.
 */
const submission = record
  .omit({
    status: true,
    allowedSubstitutionId: true,
    performedExercise: true,
    clientOperationId: true,
  })
  .extend({
    exerciseSource: z.literal(['Trainer', 'System']),
    exerciseId: z.string().min(1),
    completionMode: z.literal(['FromPrescription', 'Manual']),
    substitutionReason: z.string().trim().min(1, 'Укажите причину замены упражнения').max(500),
    operationId: z.uuid(),
  })

export const routes = createRoutes()

routes.post('/my/workout-results/ad-hoc-substitution', async (context) => {
  const client = sendingClient(context)
  const { exerciseSource, exerciseId, completionMode, operationId, ...write } = await readBody(
    context,
    submission,
  )
  // The status route builds the same key, so the two must change together.
  const id = `${client.id} ${operationId}`
  const earlier = operations.get(id)
  // A repetition gets the first result's id with status 200 instead of 201, and creates nothing.
  // After a deletion it gets 409, so a late repetition can't bring the result back.
  if (earlier?.state === 'Applied') return context.json(earlier.workoutResultId)
  if (earlier) throw problem(409, { detail: 'Эта замена уже удалена' })

  const { planned } = findFreeExercise(context, write)
  const isAsPlanned = completionMode === 'FromPrescription'
  // Planned values can be taken over only if both exercises are measured by the same type. A
  // manual entry needs at least one set: missing sets and an empty list are both refused.
  const isUnfilled = isAsPlanned
    ? typeOf(exerciseId) !== typeOf(planned.exerciseId)
    : !write.sets?.length
  if (isUnfilled) throw problem(400, { detail: 'Заполните хотя бы один результат' })
  const pick = exerciseSource === 'Trainer' ? 'adHocExerciseId' : 'adHocSystemExerciseId'
  const workoutResultId = createResult(
    context,
    ofClient,
    { ...write, [pick]: exerciseId },
    isAsPlanned ? asPlanned : undefined,
  )
  // Stored only after the result exists, so if createResult throws, the same operation id can be
  // sent again.
  operations.put({ id, state: 'Applied', workoutResultId })
  return context.json(workoutResultId, 201)
})

routes.get('/my/workout-results/operations/:operationId', (context) => {
  const id = `${signedInClient(context).id} ${context.req.param('operationId')}`
  const { state, workoutResultId } = found(operations.get(id), 'Операция')
  return context.json<AdHocOperationStatus>({ state, workoutResultId })
})

routes.delete('/my/workout-results/:id', (context) => {
  const result = found(results.get(context.req.param('id')), 'Результат')
  const program = ofClient.editable(context, result.programId)
  // Ordinary results have no adHocSource and can't be deleted here.
  if (!result.adHocSource) throw problem(403, { detail: 'Удалить можно только свободную замену' })
  results.remove(result.id)
  followNews(program, result)
  // The operation is found by its result, because the path contains only the result's id.
  const operation = operations.find(({ workoutResultId }) => workoutResultId === result.id)
  if (operation) operations.update(operation.id, { state: 'Deleted' })
  return context.body(null, 204)
})
