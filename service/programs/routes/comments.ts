/*
 * Lets a trainer write, reword and delete comments on a program's exercises. Comments live in the
 * program row, so the routes get the program through `editableProgram`, build a new list and store
 * it whole.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { createRoutes, found, readBody, type ApiContext } from '../../api/http'
import { programs } from '../programs'
import { editableProgram } from './plans'

const message = 'Комментарий — от 1 до 1000 символов'
/**
 * Trimming comes before the length checks, so a text of spaces alone is refused and outer spaces
 * don't count towards the 1000.
 */
const comment = z.strictObject({
  text: z.string(message).trim().min(1, message).max(1000, message),
})

/**
 * The comment is looked up within the given program, so the id of another program's comment
 * doesn't match.
 */
function editableComment(context: ApiContext) {
  const { id = '', commentId } = context.req.param()
  const program = editableProgram(context, id)
  const comment = found(
    program.trainerComments.find(({ id }) => id === commentId),
    'Комментарий',
  )
  return { program, comment }
}

/** A trainer's comments for the client, one for each exercise. */
export const routes = createRoutes()

routes.post('/:id/exercises/:entryId/comments', async (context) => {
  const program = editableProgram(context, context.req.param('id'))
  const exerciseEntryId = context.req.param('entryId')
  const entries = program.trainingDays.flatMap((day) => day.exercises)
  found(
    entries.find(({ id }) => id === exerciseEntryId),
    'Упражнение программы',
  )
  const { text } = await readBody(context, comment)
  // A second comment for the same exercise replaces the first and gets a new id.
  const others = program.trainerComments.filter(
    (other) => other.exerciseEntryId !== exerciseEntryId,
  )
  const trainerComments = [...others, { id: randomUUID(), exerciseEntryId, text }]
  programs.update(program.id, { trainerComments })
  return context.body(null, 204)
})

routes.put('/:id/comments/:commentId', async (context) => {
  const { program, comment: former } = editableComment(context)
  const { text } = await readBody(context, comment)
  // Comparing by identity works because `former` was taken from this same list. The comment keeps
  // its id and its exercise.
  const trainerComments = program.trainerComments.map((comment) =>
    comment === former ? { ...comment, text } : comment,
  )
  programs.update(program.id, { trainerComments })
  return context.body(null, 204)
})

routes.delete('/:id/comments/:commentId', (context) => {
  const { program, comment: removed } = editableComment(context)
  const trainerComments = program.trainerComments.filter((comment) => comment !== removed)
  programs.update(program.id, { trainerComments })
  return context.body(null, 204)
})
