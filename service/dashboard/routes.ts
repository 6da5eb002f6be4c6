/*
 * Serves the trainer's dashboard: the summary, the filtered episodes and the decisions on them.
 * Episodes are computed anew for each request, and the decisions in `triages` are joined to them
 * by episode id. That id therefore has to stay the same between the list and the patch that refers
 * to it.
 */
import * as z from 'zod'

import { RED_FLAG_TYPE_LABELS, TRIAGE_STATUS_LABELS } from '@/domain/redFlag'

import { createRoutes, found, problem, readBody, readQuery } from '../api/http'
import { editableClient, ownClient } from '../api/ownClient'
import { signedInTrainer } from '../api/people'
import { callerToday } from '../api/request'
import { episodesOf, episodesOfTrainer } from './episodes'
import { summarize } from './summary'
import { triages } from './triages'

const keysOf = <Key extends string>(labels: Readonly<Record<Key, string>>) =>
  Object.keys(labels) as Key[]

const status = z.enum(keysOf(TRIAGE_STATUS_LABELS), 'Такого статуса нет')

const filters = z.strictObject({
  status: z.union([status, z.literal('all')]).default('all'),
  flagType: z.enum(keysOf(RED_FLAG_TYPE_LABELS), 'Такого сигнала нет').optional(),
  clientId: z.string().optional(),
})

/**
 * `new` can't be chosen, as it is what an episode without a decision has. A note of spaces is
 * trimmed to an empty string and becomes null. The date is checked for `snoozed` alone; the
 * handler drops it for other statuses.
 */
const triage = z
  .strictObject({
    status: status.exclude(['new']),
    snoozedUntilDate: z.string().optional(),
    note: z
      .string()
      .trim()
      .max(500, 'Заметка — не больше 500 символов')
      .nullable()
      .transform((note) => note || null),
  })
  .refine(
    ({ status, snoozedUntilDate }) =>
      status !== 'snoozed' || z.iso.date().safeParse(snoozedUntilDate).success,
    'Выберите, до какого дня отложить сигнал',
  )

export const routes = createRoutes()

routes.get('/dashboard', (context) =>
  context.json(summarize(signedInTrainer(context).id, callerToday(context))),
)

routes.get('/dashboard/red-flag-episodes', (context) => {
  const { status, flagType, clientId } = readQuery(context, filters)
  const today = callerToday(context)
  // The demo client is left out of the trainer's list, but its episodes can still be requested by
  // its id.
  const episodes =
    clientId === undefined
      ? episodesOfTrainer(signedInTrainer(context).id, today)
      : episodesOf(ownClient(context, clientId), today)
  return context.json(
    episodes.filter(
      ({ type, triageStatus }) =>
        (status === 'all' || triageStatus === status) &&
        (flagType === undefined || type === flagType),
    ),
  )
})

routes.patch('/dashboard/red-flag-episodes/:id', async (context) => {
  const id = context.req.param('id')
  // An episode id reads client id, type and first day, joined by dots, so the part before the
  // first dot names the client.
  const client = editableClient(context, id.split('.')[0] ?? '')
  const today = callerToday(context)
  found(
    episodesOf(client, today).find(({ episodeId }) => episodeId === id),
    'Сигнал',
  )
  const { status, snoozedUntilDate, note } = await readBody(context, triage)
  const until = status === 'snoozed' ? (snoozedUntilDate ?? null) : null
  // ISO dates sort correctly as strings. Today is refused too, because an episode snoozed until
  // today counts as new again at once.
  if (until !== null && until <= today) {
    throw problem(400, { detail: 'Отложить можно только на будущий день' })
  }
  triages.put({ id, clientId: client.id, status, note, snoozedUntilDate: until })
  return context.body(null, 204)
})
