/*
 * Serves a trainer's library of program templates: searching, reading, creating, deleting and
 * duplicating. Routes that take an id get their row through `ownTemplate`, while the list filters
 * by the trainer's id itself. Both creating and duplicating end in `templates.put` and answer with
 * the new id alone.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { createRoutes, readBody, readQuery } from '../../api/http'
import { paging, takePage } from '../../api/paging'
import { signedInTrainer } from '../../api/people'
import { fileUrl } from '../../api/request'
import { containsWords } from '../../exercises/search'
import { duplicateTemplate } from '../assignments'
import { addDay } from '../days'
import { describeTemplate, summarizeTemplate } from '../descriptions'
import type { PlannedDay } from '../plan'
import { templates } from '../programs'
import { ownTemplate } from './plans'
import { nameOf, newTemplate } from './schemas'

/**
 * Query values arrive as text, so `splitId` is coerced: "3" becomes 3, while "1.5" fails the
 * integer check. Unknown parameters are rejected.
 */
const filters = z.strictObject({
  ...paging(20),
  searchTerm: z.string().default(''),
  splitId: z.coerce.number().int().optional(),
})

export const routes = createRoutes()

routes.get('/', (context) => {
  const trainer = signedInTrainer(context)
  const { searchTerm, splitId, ...page } = readQuery(context, filters)
  // An omitted `splitId` matches every split. The creation times are ISO strings in UTC, so
  // comparing them as text, b before a, puts the newest first.
  const matching = templates
    .filter(
      (template) =>
        template.trainerId === trainer.id &&
        (splitId === undefined || template.splitId === splitId) &&
        containsWords(template.name, searchTerm),
    )
    .sort((a, b) => b.createdOnUtc.localeCompare(a.createdOnUtc))
  // The page is cut before summarizing, but the total counts all matches: 45 matches give 45 even
  // when the page holds fewer.
  const items = takePage(matching, page).map(summarizeTemplate)
  return context.json({ items, totalCount: matching.length })
})

routes.get('/:id', (context) => {
  const template = ownTemplate(context, context.req.param('id'))
  return context.json(describeTemplate(template, (key) => fileUrl(context, key)))
})

routes.post('/', async (context) => {
  const trainer = signedInTrainer(context)
  const { days, ...settings } = await readBody(context, newTemplate)
  // Each day is added to the result of the previous additions, so `addDay` sees the earlier days
  // and the order in the request matters.
  const trainingDays = days.reduce<PlannedDay[]>(
    (earlier, day) => addDay(earlier, { id: randomUUID(), ...day }),
    [],
  )
  const { id } = templates.put({
    id: randomUUID(),
    trainerId: trainer.id,
    ...settings,
    trainingDays,
    createdOnUtc: new Date().toISOString(),
  })
  return context.json(id, 201)
})

routes.delete('/:id', (context) => {
  templates.remove(ownTemplate(context, context.req.param('id')).id)
  return context.body(null, 204)
})

routes.post('/:id/duplicate', async (context) => {
  const template = ownTemplate(context, context.req.param('id'))
  const { newName } = await readBody(context, z.strictObject({ newName: nameOf('шаблона') }))
  // `randomUUID` is passed as a function, not called, so the copy can draw a separate id for each
  // part that needs one.
  const creation = { createId: randomUUID, createdOnUtc: new Date().toISOString() }
  return context.json(templates.put(duplicateTemplate(template, newName, creation)).id, 201)
})
