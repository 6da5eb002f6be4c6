/*
 * Changes the settings of a program or template and its list of training days. The handlers load
 * the plan through the given `Plans`, compute a new `trainingDays` array with a function from
 * `days`, and write it back with `plans.update`, so side effects of a change belong to that
 * object. Programs and templates differ only in the schemas chosen by `isTemplate`.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { reorderByIds } from '@/domain/order'

import { createRoutes, hasField, problem, readBody } from '../../api/http'
import { makeNewIds } from '../copies'
import { addDay, changeDay, duplicateDay, removeDay, switchSchedule } from '../days'
import { editableDay, type Plans } from './plans'
import { day as daySchema, dayName, settings, templateSettings } from './schemas'

const dayOrder = z.strictObject({ orderedDayIds: z.array(z.string()) })

/** Register these before the other day routes, which take "order" for a day's id. */
export function dayOrderRoutes(plans: Plans) {
  const routes = createRoutes()

  routes.put('/:id/days/order', async (context) => {
    const plan = plans.editable(context, context.req.param('id'))
    const { orderedDayIds } = await readBody(context, dayOrder)
    // `reorderByIds` gives nothing when the sent ids cannot be applied to the current days, and
    // the request then ends in a conflict with the stored order untouched.
    const trainingDays = reorderByIds(plan.trainingDays, orderedDayIds)
    if (!trainingDays) {
      throw problem(409, { detail: 'Программа уже изменилась. Повторите перестановку.' })
    }
    plans.update(plan.id, { trainingDays })
    return context.body(null, 204)
  })

  return routes
}

/** The settings of a program or template, and its training days. */
export function dayRoutes(plans: Plans, isTemplate = false) {
  const routes = createRoutes()

  routes.put('/:id', async (context) => {
    const plan = plans.editable(context, context.req.param('id'))
    const { scheduleModeId, weekdaysByDayId, ...changes } = await readBody(
      context,
      isTemplate ? templateSettings : settings,
    )
    // Without a `scheduleModeId` the inner spread adds nothing, so the days keep their schedule,
    // and `weekdaysByDayId` counts only together with a mode. Mode and days are written in one
    // update, so they never disagree in between.
    plans.update(plan.id, {
      ...changes,
      ...(scheduleModeId && {
        scheduleModeId,
        trainingDays: switchSchedule(plan.trainingDays, scheduleModeId, weekdaysByDayId ?? null),
      }),
    })
    return context.body(null, 204)
  })

  routes.post('/:id/days', async (context) => {
    const plan = plans.editable(context, context.req.param('id'))
    // The id is made here because the strict schema accepts none from the body.
    const day = { id: randomUUID(), ...(await readBody(context, daySchema)) }
    plans.update(plan.id, { trainingDays: addDay(plan.trainingDays, day) })
    return context.json(day.id, 201)
  })

  routes.put('/:id/days/:dayId', async (context) => {
    const { plan, day } = editableDay(plans, context)
    // A template's day can be renamed alone.
    const isRenamed = isTemplate && !(await hasField(context, 'dayOfWeek'))
    // With `dayOfWeek` absent from a template's request, only the name is read and changed. For a
    // program the same body goes to the full schema, which wants a schedule as well.
    const changes = await readBody(context, isRenamed ? dayName : daySchema)
    plans.update(plan.id, { trainingDays: changeDay(plan.trainingDays, day.id, changes) })
    return context.body(null, 204)
  })

  routes.delete('/:id/days/:dayId', (context) => {
    const { plan, day } = editableDay(plans, context)
    plans.update(plan.id, { trainingDays: removeDay(plan.trainingDays, day.id) })
    return context.body(null, 204)
  })

  routes.post('/:id/days/:dayId/duplicate', (context) => {
    const { plan, day } = editableDay(plans, context)
    // One mapping from old ids to new ones serves both the copy and the reply. The reply names the
    // copied day only because the same old id leads to the same new id.
    const newIds = makeNewIds(randomUUID)
    plans.update(plan.id, { trainingDays: duplicateDay(plan.trainingDays, day.id, newIds) })
    return context.json(newIds(day.id), 201)
  })

  return routes
}
