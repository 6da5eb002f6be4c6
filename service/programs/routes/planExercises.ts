/*
 * Adds, reorders, removes and prescribes the exercises of a training day, and keeps their notes.
 * The path is resolved by `editableDay` or `editableEntry`, which check access and return a
 * function that saves the result. Changes to the list itself pass through `arrange` before saving;
 * changes to a single entry leave its position alone and go straight to `saveEntry`.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { reorderByIds } from '@/domain/order'
import { arrange } from '@/domain/supersets'

import { createRoutes, problem, readBody } from '../../api/http'
import { ownExercise } from '../../exercises/routes'
import { planExercise, readWork } from '../plan'
import { editableDay, editableEntry, type Plans } from './plans'
import { newEntry, optionalText, work } from './schemas'

const entryOrder = z.strictObject({ orderedEntryIds: z.array(z.string()) })
const note = z.strictObject({ note: optionalText(500, 'Заметка — не больше 500 символов') })

/** Programs and templates have different addresses for an exercise's prescription. */
type PrescriptionPath = '/prescription' | ''

export function exerciseRoutes(plans: Plans, prescriptionPath: PrescriptionPath) {
  const routes = createRoutes()

  routes.post('/:id/days/:dayId/exercises', async (context) => {
    const { day, saveExercises } = editableDay(plans, context)
    const { exerciseId, ...payload } = await readBody(context, newEntry)
    const { id } = ownExercise(context, exerciseId)
    // The schema for a new entry has no prescriptions for individual sets, so the empty list that
    // `readWork` needs is supplied here.
    const entry = planExercise(
      randomUUID(),
      id,
      readWork({ ...payload, individualSetPrescriptions: [] }),
    )
    saveExercises(arrange([...day.exercises, entry]))
    return context.json(entry.id, 201)
  })

  routes.put('/:id/days/:dayId/exercises/order', async (context) => {
    const { day, saveExercises } = editableDay(plans, context)
    const { orderedEntryIds } = await readBody(context, entryOrder)
    const exercises = reorderByIds(day.exercises, orderedEntryIds)
    if (!exercises) {
      throw problem(409, { detail: 'Упражнения дня уже изменились. Повторите перестановку.' })
    }
    // A new order can pull the members of a superset apart, so the list goes through `arrange`
    // again before it is stored.
    saveExercises(arrange(exercises))
    return context.body(null, 204)
  })

  routes.delete('/:id/days/:dayId/exercises/:entryId', (context) => {
    const { day, saveExercises } = editableDay(plans, context)
    const { entry } = editableEntry(plans, context)
    // Entries are compared by identity, so `entry` must be the very object held in
    // `day.exercises`. Both lookups read the same plan, with no save between them.
    saveExercises(arrange(day.exercises.filter((exercise) => exercise !== entry)))
    return context.body(null, 204)
  })

  // Programs get an address ending in `/prescription`, templates the bare address of the entry.
  routes.put(`/:id/days/:dayId/exercises/:entryId${prescriptionPath}`, async (context) => {
    const { entry, saveEntry } = editableEntry(plans, context)
    const prescribed = readWork(await readBody(context, work))
    const prescriptionModifiedOnUtc = new Date().toISOString()
    // The spread order matters: the new prescription replaces the old figures, while the id, note,
    // superset and alternatives of the entry stay unless the prescription itself names them.
    saveEntry({ ...entry, ...prescribed, prescriptionModifiedOnUtc })
    return context.body(null, 204)
  })

  return routes
}

export function noteRoutes(plans: Plans) {
  const routes = createRoutes()

  routes.put('/:id/days/:dayId/exercises/:entryId/note', async (context) => {
    const { entry, saveEntry } = editableEntry(plans, context)
    // A note of spaces only is stored as null, so sending one clears the note.
    saveEntry({ ...entry, ...(await readBody(context, note)) })
    return context.body(null, 204)
  })

  return routes
}
