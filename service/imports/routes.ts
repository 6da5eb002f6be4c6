/*
 * Serves a trainer's imports of tables: consent, the start of an import and the state of its
 * sessions. Starting one only stores a session as pending and returns its id; the caller then
 * follows it through the session routes. It requires stored consent and no other import under way.
 * Sessions are shown only to the trainer who started them.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import type { ImportAiState, ImportSession } from '@/domain/programImport'

import { createRoutes, found, problem, readBody, readQuery } from '../api/http'
import { queriedClient, reachableClient } from '../api/ownClient'
import { paging, takePage } from '../api/paging'
import { signedInTrainer } from '../api/people'
import { attachments } from '../attachments/attachments'
import { period } from '../programs/routes/schemas'
import { hasActiveImport, importConsents, importSessions, type ImportRow } from './sessions'

const newImport = z.strictObject({
  clientId: z.string('Выберите клиента'),
  attachmentId: z.string('Выберите таблицу'),
  startDate: period.startDate,
  durationWeeks: period.weeks,
})

/** Tables are read by a machine, not by the trainer. */
const way = z.strictObject({ automatic: z.literal('true') })

function describe(session: ImportRow): ImportSession {
  const { id, status, importedProgramId, programName, errorMessage } = session
  // The draft isn't stored but derived from the status: only an imported session has one, and it
  // carries just the program's name.
  const draft = status === 'imported' ? { program: { name: programName ?? '' } } : null
  return { id, status, importedProgramId, programName, errorMessage, draft }
}

export const routes = createRoutes().basePath('/programs')

routes.get('/import-ai/state', (context) => {
  const { id } = signedInTrainer(context)
  // The result isn't used; the call checks that the query says automatic=true.
  readQuery(context, way)
  const state: ImportAiState = {
    consent: { accepted: importConsents.get(id) !== undefined },
    activeImport: { hasActiveImport: hasActiveImport(id) },
  }
  return context.json(state)
})

routes.post('/import-ai/consent', (context) => {
  const { id } = signedInTrainer(context)
  readQuery(context, way)
  // The trainer's id is the record's key, by which the routes for the state and for new imports
  // look it up.
  importConsents.put({ id, acceptedOnUtc: new Date().toISOString() })
  return context.body(null, 204)
})

routes.post('/imports', async (context) => {
  const trainer = signedInTrainer(context)
  const entered = await readBody(context, newImport)
  const client = reachableClient(context, entered.clientId)
  const attachment = attachments.get(entered.attachmentId)
  // An attachment of another client gets the same answer as one that doesn't exist.
  const { title } = found(attachment?.clientId === client.id ? attachment : undefined, 'Файл')
  if (!importConsents.get(trainer.id)) {
    throw problem(403, { detail: 'Сначала разрешите обработку таблиц' })
  }
  // Nothing is awaited between this check and the put below, so two simultaneous requests can't
  // both pass it. Keep awaits above this line.
  if (hasActiveImport(trainer.id)) {
    throw problem(409, { detail: 'У вас уже выполняется импорт. Дождитесь его завершения.' })
  }
  // The attachment's title serves as the program's name from the start.
  const session = importSessions.put({
    ...entered,
    id: randomUUID(),
    trainerId: trainer.id,
    status: 'pending',
    importedProgramId: null,
    programName: title,
    errorMessage: null,
    createdOnUtc: new Date().toISOString(),
  })
  return context.json({ sessionId: session.id }, 201)
})

routes.get('/import-sessions', (context) => {
  const client = queriedClient(context)
  const page = readQuery(context, z.strictObject(paging(5)))
  const trainer = signedInTrainer(context)
  // The creation times are ISO strings in UTC, so comparing them as text puts the newest first.
  const latest = importSessions
    .filter((session) => session.clientId === client.id && session.trainerId === trainer.id)
    .sort((a, b) => b.createdOnUtc.localeCompare(a.createdOnUtc))
  return context.json(takePage(latest, page).map(describe))
})

routes.get('/import-sessions/:id', (context) => {
  // Another trainer's session is answered like a missing one.
  const trainer = signedInTrainer(context)
  const session = importSessions.get(context.req.param('id'))
  return context.json(
    describe(found(session?.trainerId === trainer.id ? session : undefined, 'Импорт')),
  )
})
