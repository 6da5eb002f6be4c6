/*
 * Lets a trainer assign a check-in template to a client, withdraw it or change its frequency. A
 * schedule row ties client and template together and holds the next due date. The handlers go
 * through `reachableClient`, so the demo client and blocked pairs are refused.
 */
import * as z from 'zod'

import { CHECK_IN_FREQUENCY_LABELS } from '@/domain/checkin'

import { createRoutes, found, problem, readBody } from '../api/http'
import { reachableClient } from '../api/ownClient'
import { clientToday } from '../api/request'
import {
  checkInSchedules,
  checkInTemplates,
  dueDateAfter,
  openDueCheckIns,
  pendingCheckIns,
  checkIns,
  schedulesOf,
  type CheckInSchedule,
} from './checkIns'
import { keepPreferredDay } from './schedules'

/**
 * The labels double as the list of allowed ids.
 */
const frequency = z
  .number('Выберите частоту')
  .refine((id) => id in CHECK_IN_FREQUENCY_LABELS, 'Выберите частоту')

const assignment = z.strictObject({
  templateId: z.string('Выберите шаблон'),
  frequencyId: frequency,
  firstCheckInImmediate: z.boolean().default(false),
})

/**
 * Searches the client's own schedules, so a template assigned only to others gives 404.
 */
function assigned(clientId: string, templateId: string): CheckInSchedule {
  const schedule = schedulesOf(clientId).find((schedule) => schedule.templateId === templateId)
  return found(schedule, 'Назначенный шаблон')
}

export const routes = createRoutes()

routes.post('/clients/:id/check-in-templates', async (context) => {
  const client = reachableClient(context, context.req.param('id'))
  const { templateId, frequencyId, firstCheckInImmediate } = await readBody(context, assignment)
  const template = checkInTemplates.get(templateId)
  // Called for its 404 alone; another trainer's template looks like an unknown one.
  found(template?.trainerId === client.trainerId ? template : undefined, 'Шаблон чек-ина')
  // `assigned` takes the first match, so a client may have a template just once.
  if (schedulesOf(client.id).some((schedule) => schedule.templateId === templateId)) {
    throw problem(409, { detail: 'Этот шаблон уже назначен клиенту' })
  }
  const today = clientToday(context, client)
  checkInSchedules.put({
    id: crypto.randomUUID(),
    clientId: client.id,
    templateId,
    frequencyId,
    nextDueDate: firstCheckInImmediate ? today : dueDateAfter(today, frequencyId),
  })
  // Must follow the `put`, so that a first check-in due today is already scheduled.
  openDueCheckIns(client, today)
  return context.body(null, 204)
})

routes.delete('/clients/:id/check-in-templates/:templateId', (context) => {
  const client = reachableClient(context, context.req.param('id'))
  const { id, templateId } = assigned(client.id, context.req.param('templateId'))
  checkInSchedules.remove(id)
  // Pending check-ins of this template go with its schedule; those of other templates stay.
  for (const checkIn of pendingCheckIns(client.id)) {
    if (checkIn.templateId === templateId) checkIns.remove(checkIn.id)
  }
  return context.body(null, 204)
})

routes.put('/clients/:id/check-in-templates/:templateId/frequency', async (context) => {
  const client = reachableClient(context, context.req.param('id'))
  const { id, nextDueDate } = assigned(client.id, context.req.param('templateId'))
  const { frequencyId } = await readBody(context, z.strictObject({ frequencyId: frequency }))
  // The earlier date wins. If the new frequency leads to the 17th, a check-in due on the 12th
  // stays there, and one due on the 28th moves to the 17th.
  const soonest = dueDateAfter(clientToday(context, client), frequencyId)
  checkInSchedules.update(id, {
    frequencyId,
    nextDueDate: nextDueDate < soonest ? nextDueDate : soonest,
  })
  // Gets the id and not the new values, so the update has to be stored first.
  keepPreferredDay(id, clientToday(context, client))
  return context.body(null, 204)
})
