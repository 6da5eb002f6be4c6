/*
 * Manages the alternatives of a planned exercise: adding one, changing its prescription, removing
 * it, and promoting it. The handlers find the entry through `editableEntry`, which also checks the
 * right to edit, compute a changed entry with a function from `alternatives`, and hand it to
 * `saveEntry`. An alternative can carry its own prescription or null, and `defaultWork` decides
 * between them when the request sends none.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { defaultWorkForType } from '@/domain/prescription'

import { createRoutes, found, hasField, readBody, type ApiContext } from '../../api/http'
import { exercises, type ExerciseRow } from '../../exercises/library'
import { ownExercise } from '../../exercises/routes'
import {
  addAlternative,
  prescribeAlternative,
  promoteAlternative,
  removeAlternative,
} from '../alternatives'
import { readWork, type PlannedExercise, type PlannedWork } from '../plan'
import { editableEntry, type Plans } from './plans'
import { exerciseReference, newEntry, work } from './schemas'

/** Templates prescribe no loads. */
const { weight, rpe, rir } = newEntry.shape
/**
 * A missing weight, RPE or RIR is read as null, so the result is the same as if null had been
 * sent. The empty tuple accepts only an empty list, since an alternative is added with sets that
 * are all alike.
 */
const alternativeWork = newEntry.extend({
  weight: weight.default(null),
  rpe: rpe.default(null),
  rir: rir.default(null),
  individualSetPrescriptions: z.tuple([]),
})

/**
 * The `work` key is added so that both branches of `readAlternative` return the same shape.
 */
const sameWork = exerciseReference.transform((reference) => ({ ...reference, work: undefined }))

/** Without a prescription, only the exercise is sent. */
async function readAlternative(context: ApiContext) {
  // The presence of `sets` picks the schema. Both schemas are strict, so a body with other
  // prescription fields but no `sets` is rejected instead of being cut down to the exercise.
  if (!(await hasField(context, 'sets'))) return readBody(context, sameWork)
  const { exerciseId, ...payload } = await readBody(context, alternativeWork)
  return { exerciseId, work: readWork(payload) }
}

/** An alternative of another exercise type gets that type's default prescription. */
export function defaultWork(
  entry: PlannedExercise,
  { exerciseTypeId }: ExerciseRow,
): PlannedWork | null {
  // Null means that the alternative has no work of its own because the types match. If the planned
  // exercise is no longer in the library, its type is undefined, the comparison fails, and the
  // default for the new type is used.
  if (exercises.get(entry.exerciseId)?.exerciseTypeId === exerciseTypeId) return null
  return defaultWorkForType(exerciseTypeId)
}

const PATH = '/:id/days/:dayId/exercises/:entryId/substitutions'

export function alternativeRoutes(plans: Plans) {
  const routes = createRoutes()

  // Resolves the alternative in the path after the checks on plan, day and entry, so an id
  // belonging to another entry is not found.
  function editableAlternative(context: ApiContext) {
    const { entry, saveEntry } = editableEntry(plans, context)
    const { substitutionId } = context.req.param()
    const alternative = entry.alternatives.find(({ id }) => id === substitutionId)
    return { entry, saveEntry, id: found(alternative, 'Альтернатива').id }
  }

  routes.post(PATH, async (context) => {
    const { entry, saveEntry } = editableEntry(plans, context)
    const { exerciseId, work: ownWork } = await readAlternative(context)
    const exercise = ownExercise(context, exerciseId)
    const id = randomUUID()
    saveEntry(
      addAlternative(entry, { id, exerciseId, ownWork: ownWork ?? defaultWork(entry, exercise) }),
    )
    return context.json(id, 201)
  })

  routes.put(`${PATH}/:substitutionId/prescription`, async (context) => {
    const { entry, saveEntry, id } = editableAlternative(context)
    saveEntry(prescribeAlternative(entry, id, readWork(await readBody(context, work))))
    return context.body(null, 204)
  })

  routes.delete(`${PATH}/:substitutionId`, (context) => {
    const { entry, saveEntry, id } = editableAlternative(context)
    saveEntry(removeAlternative(entry, id))
    return context.body(null, 204)
  })

  routes.post(`${PATH}/:substitutionId/promote`, (context) => {
    const { entry, saveEntry, id } = editableAlternative(context)
    saveEntry(promoteAlternative(entry, id))
    return context.body(null, 204)
  })

  return routes
}
