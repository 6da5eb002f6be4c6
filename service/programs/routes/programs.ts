/*
 * Serves the trainer's view of existing programs: those of one client, paged lists of current and
 * archived ones, a single program in detail, and the requests to activate, delete or change the
 * substitution policy. Reading needs `ownProgram` or a filter by `isProgramOf`, while changing
 * needs the stricter `editableProgram`. Lists compare the status worked out for the caller's
 * current day, whereas activation looks at the stored one. `summarize` and `listPrograms` hold
 * what the lists share.
 */
import * as z from 'zod'

import { createRoutes, problem, readBody, readQuery, type ApiContext } from '../../api/http'
import { queriedClient } from '../../api/ownClient'
import { paging, takePage } from '../../api/paging'
import { signedInTrainer } from '../../api/people'
import { callerToday, fileUrl } from '../../api/request'
import { tellOfProgram } from '../../notifications/events'
import { clients } from '../../people'
import { removeProgram, resultsByProgram, resultsOfProgram } from '../../workouts/results'
import { countCompletedSessions } from '../../workouts/sessions'
import { describeProgram, summarizeProgram } from '../descriptions'
import type { ProgramRow } from '../plan'
import { activateProgram, programs, programsOf, statusOn } from '../programs'
import { editableProgram, isProgramOf, ownProgram } from './plans'
import { date } from './schemas'

const current = z.strictObject({
  ...paging(20),
  status: z.enum(['active', 'draft'], 'Статус — active или draft'),
})

const archive = z.strictObject({
  ...paging(20),
  clientId: z.string().optional(),
  from: date.optional(),
  to: date.optional(),
  isPersonal: z.stringbool('isPersonal — true или false').optional(),
})

const substitutionPolicy = z.strictObject({
  allowClientAdHocSubstitutions: z.boolean(),
  concurrencyVersion: z.int(),
})

/**
 * Results are grouped once for the whole list, not looked up again for each program. A program
 * missing from the grouping has no results and counts zero sessions.
 */
function summarize(context: ApiContext, rows: readonly ProgramRow[]) {
  const today = callerToday(context)
  const results = resultsByProgram()
  return rows.map((program) => {
    const completedSessions = countCompletedSessions(results.get(program.id) ?? [])
    return summarizeProgram(program, today, completedSessions)
  })
}

/** One page of the programs of all clients and the trainer's own, latest first. */
function listPrograms(
  context: ApiContext,
  page: { page: number; pageSize: number },
  matches: (program: ProgramRow) => boolean,
) {
  const trainer = signedInTrainer(context)
  // Comparing b with a puts the latest start first. Start dates written year first sort correctly
  // as text.
  const matching = programs
    .filter((program) => isProgramOf(trainer.id, program) && matches(program))
    .sort((a, b) => b.duration.startDate.localeCompare(a.duration.startDate))
  // Only the rows of the requested page are summarized, while the total counts all matches. With
  // 45 matches and a page size of 20, the first page has 20 items and a `totalCount` of 45.
  const items = summarize(context, takePage(matching, page))
  return context.json({ items, totalCount: matching.length })
}

export const routes = createRoutes()

routes.get('/', (context) => {
  const client = queriedClient(context)
  return context.json(summarize(context, programsOf(client.id, callerToday(context))))
})

routes.get('/list', (context) => {
  const { status, ...page } = readQuery(context, current)
  const today = callerToday(context)
  const wanted = status === 'active' ? 'Active' : 'Draft'
  return listPrograms(context, page, (program) => statusOn(program, today) === wanted)
})

routes.get('/archive', (context) => {
  const { clientId, from, to, isPersonal, ...page } = readQuery(context, archive)
  const today = callerToday(context)
  // A filter that is not sent lets every program through. Both `from` and `to` are held against
  // the end date, inclusively, so a program that ends on the `to` day is kept whenever it started.
  // `isPersonal` false keeps only programs with a client, which differs from leaving it out.
  return listPrograms(
    context,
    page,
    (program) =>
      ['Completed', 'Expired'].includes(statusOn(program, today)) &&
      (clientId === undefined || program.clientId === clientId) &&
      (isPersonal === undefined || (program.clientId === null) === isPersonal) &&
      (from === undefined || program.duration.endDate >= from) &&
      (to === undefined || program.duration.endDate <= to),
  )
})

// Matches hexadecimal ids only, since other routes have words in this place.
routes.get('/:id{[\\da-f-]+}', (context) => {
  const program = ownProgram(context, context.req.param('id'))
  return context.json(
    describeProgram(program, {
      today: callerToday(context),
      fileUrl: (key) => fileUrl(context, key),
      completedSessions: countCompletedSessions(resultsOfProgram(program.id)),
      isForClient: false,
    }),
  )
})

routes.post('/:id/activate', (context) => {
  const program = editableProgram(context, context.req.param('id'))
  // Checked before anything changes, so a repeated request gets a conflict and sends no second
  // notification.
  if (program.status !== 'Draft') {
    throw problem(409, { detail: 'Активировать можно только черновик' })
  }
  activateProgram(program)
  // The trainer's own program has no client, so nobody is told of it.
  const client = clients.get(program.clientId ?? '')
  if (client) tellOfProgram(client, program)
  return context.body(null, 204)
})

routes.delete('/:id', (context) => {
  removeProgram(editableProgram(context, context.req.param('id')).id)
  return context.body(null, 204)
})

routes.put('/:id/client-substitution-policy', async (context) => {
  const program = editableProgram(context, context.req.param('id'))
  const { concurrencyVersion, ...policy } = await readBody(context, substitutionPolicy)
  // Guards against overwriting another change of the policy. If two requests both carry version 3,
  // the first stores its policy with version 4 and the second gets a conflict.
  if (concurrencyVersion !== program.concurrencyVersion) throw problem(409)
  programs.update(program.id, { ...policy, concurrencyVersion: concurrencyVersion + 1 })
  return context.body(null, 204)
})
