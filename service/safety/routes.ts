/*
 * Lets a trainer or a client see and change the block between them, and send a report. Whenever a
 * client id is given, findRelationship first checks that the signed-in person belongs to that
 * relationship, and tells which side they are on. The block itself is read and written through the
 * functions of the safety module.
 */
import * as z from 'zod'

import { createRoutes, problem, readBody, type ApiContext } from '../api/http'
import { signedInAccount, signedInPerson } from '../api/people'
import { clientToday } from '../api/request'
import { resumeSchedules } from '../checkIns/schedules'
import { clients, type ClientRow } from '../people'
import { isBlocked, relationshipOf, safetyReports, setBlock } from './safety'

/**
 * Trimming comes before the length checks, so a message of spaces counts as empty and outer spaces
 * don't count towards the 4000 characters. Unknown fields are rejected.
 */
const report = z.strictObject({
  message: z
    .string('Опишите, что произошло.')
    .trim()
    .min(1, 'Опишите, что произошло.')
    .max(4000, 'Обращение — не больше 4000 символов'),
  clientId: z.string().nullable(),
  complaint: z.boolean(),
})

/**
 * The number of stored reports is added to this, so the first id is 1001 and the third 1003. The
 * ids stay unique as long as no report is removed.
 */
const FIRST_REPORT = 1001

/** The client, and whether the signed-in person is that client or their trainer. 404 for others. */
function findRelationship(context: ApiContext, clientId: string) {
  const { trainer, client: self } = signedInPerson(context)
  const client: ClientRow | undefined = clients.get(clientId)
  // An unknown client and someone else's client lead to the same 404, so the answer doesn't reveal
  // which ids exist.
  const isPartOfIt = trainer ? client?.trainerId === trainer.id : client?.id === self.id
  if (!client || !isPartOfIt) throw problem(404, { detail: 'Пользователь недоступен' })
  return { client, side: trainer ? ('byTrainer' as const) : ('byClient' as const) }
}

export const routes = createRoutes()

routes.get('/safety/relationships/:clientId', (context) => {
  const { client, side } = findRelationship(context, context.req.param('clientId'))
  return context.json(relationshipOf(client, side))
})

routes.put('/safety/relationships/:clientId/block', async (context) => {
  const { client, side } = findRelationship(context, context.req.param('clientId'))
  const { blocked } = await readBody(context, z.strictObject({ blocked: z.boolean() }))
  setBlock(client, side, blocked)
  // Must follow setBlock, because it reads the new state. If one side lifts its block while the
  // other keeps its own, the schedules don't resume.
  if (!isBlocked(client)) resumeSchedules(client.id, clientToday(context, client))
  return context.body(null, 204)
})

routes.post('/safety/reports', async (context) => {
  const { message, clientId, complaint } = await readBody(context, report)
  // Called only for its check, which throws before anything is stored. A report with a null client
  // id concerns no particular client and skips it.
  if (clientId !== null) findRelationship(context, clientId)
  const { id } = safetyReports.put({
    id: String(FIRST_REPORT + safetyReports.rows.size),
    accountId: signedInAccount(context).id,
    clientId,
    isComplaint: complaint,
    message,
    createdOnUtc: new Date().toISOString(),
  })
  return context.json({ id }, 201)
})
