/*
 * Creates and dissolves supersets within a training day and takes single exercises out of them. A
 * superset has no row of its own: it exists as a shared `exerciseGroupId` on the exercises of a
 * day, so the handlers rewrite that day's exercise list with functions from the domain module.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { dissolveSuperset, joinSuperset, leaveSuperset } from '@/domain/supersets'

import { createRoutes, found, problem, readBody } from '../../api/http'
import { changeExercises } from '../days'
import { editableDay, editableEntry, type Plans } from './plans'

export const members = z.strictObject({ entryIds: z.array(z.string()) })
export const membersOfTemplate = members.extend({ typeId: z.literal(1) })

/**
 * The handler reads only `entryIds`, so a stricter schema such as the one for templates can take
 * the place of the default.
 */
export function supersetRoutes(plans: Plans, schema: typeof members = members) {
  const routes = createRoutes()

  routes.post('/:id/days/:dayId/groups', async (context) => {
    const { day, saveExercises } = editableDay(plans, context)
    const { entryIds } = await readBody(context, schema)
    const chosen = new Set(entryIds)
    // Counting the set and not the list keeps a repeated id from passing as two exercises: `['a',
    // 'a']` has size 1 and is refused.
    if (chosen.size < 2) throw problem(400, { detail: 'Выберите хотя бы два упражнения' })
    // If three ids are chosen and the day holds only two of them, 2 < 3 gives a conflict.
    if (day.exercises.filter(({ id }) => chosen.has(id)).length < chosen.size) {
      throw problem(409, { detail: 'Упражнения дня уже изменились. Выберите их ещё раз.' })
    }
    const groupId = randomUUID()
    saveExercises(joinSuperset(day.exercises, entryIds, groupId))
    return context.json(groupId, 201)
  })

  // Addresses of programs contain the day's id, those of templates don't.
  routes.on('DELETE', ['/:id/groups/:groupId', '/:id/days/:dayId/groups/:groupId'], (context) => {
    const { id = '', groupId = '' } = context.req.param()
    const plan = plans.editable(context, id)
    // The day is found by the group it contains, which works for both addresses; a day id in the
    // path is not consulted.
    const day = found(
      plan.trainingDays.find(({ exercises }) =>
        exercises.some(({ exerciseGroupId }) => exerciseGroupId === groupId),
      ),
      'Суперсет',
    )
    const dissolve = () => dissolveSuperset(day.exercises, groupId)
    plans.update(plan.id, { trainingDays: changeExercises(plan.trainingDays, day.id, dissolve) })
    return context.body(null, 204)
  })

  routes.delete('/:id/days/:dayId/groups/:groupId/exercises/:entryId', (context) => {
    const { day, saveExercises } = editableDay(plans, context)
    const { entry } = editableEntry(plans, context)
    const isMember = entry.exerciseGroupId === context.req.param('groupId')
    // `found` rejects undefined, so false has to be turned into undefined first. This stops an
    // exercise of another superset from being taken out through this address.
    found(isMember || undefined, 'Упражнение суперсета')
    saveExercises(leaveSuperset(day.exercises, entry.id))
    return context.body(null, 204)
  })

  return routes
}
