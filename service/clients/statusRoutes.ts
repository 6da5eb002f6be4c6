/*
 * Moves a client between statuses, with one POST route for each entry of a table of allowed
 * changes. A handler checks the current status, begins or ends an absence, and stores it together
 * with the new status. A change to active also resumes the check-in schedules, after the update.
 */
import { ClientStatus } from '@/domain/client'

import { createRoutes, problem } from '../api/http'
import { editableClient } from '../api/ownClient'
import { clientToday } from '../api/request'
import { resumeSchedules } from '../checkIns/schedules'
import { clients } from '../people'
import { beginAbsence, endAbsence } from './absences'

interface Change {
  from: ClientStatus[]
  to: ClientStatus
  refusal: string
}

const { Registered, Active, Paused, Archived } = ClientStatus

/**
 * The keys are the last part of the paths, so renaming one changes the API.
 */
const changes: Record<string, Change> = {
  activate: {
    from: [Registered],
    to: Active,
    refusal: 'Активировать можно только зарегистрированного клиента',
  },
  pause: {
    from: [Active],
    to: Paused,
    refusal: 'На паузу можно поставить только активного клиента',
  },
  resume: { from: [Paused], to: Active, refusal: 'Возобновить можно только клиента на паузе' },
  archive: {
    from: [Active, Paused],
    to: Archived,
    refusal: 'В архив можно убрать только активного клиента или клиента на паузе',
  },
  restore: { from: [Archived], to: Active, refusal: 'Восстановить можно только клиента из архива' },
}

export const routes = createRoutes()

for (const [name, { from, to, refusal }] of Object.entries(changes)) {
  routes.post(`/clients/:id/${name}`, (context) => {
    const client = editableClient(context, context.req.param('id'))
    // A repeated request is refused as well: pausing a paused client gives 409, as `from` holds
    // only Active.
    if (!from.includes(client.statusId)) throw problem(409, { detail: refusal })
    const today = clientToday(context, client)
    // Activation ends an absence too, and archiving a paused client begins one although the client
    // is already away.
    const absences = (to === Active ? endAbsence : beginAbsence)(client, today)
    clients.update(client.id, { statusId: to, absences })
    if (to === Active) resumeSchedules(client.id, today)
    return context.body(null, 204)
  })
}
