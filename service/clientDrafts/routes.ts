/*
 * Serves the drafts a trainer makes for prospective clients, from the first name through an intro
 * workout to a client record. A draft goes from in progress to completed to converted. ownDraft
 * limits access to the trainer's own drafts, and editableDraft also refuses converted ones, so
 * edits stop at conversion. Changes to the workout's exercises are saved through changeEntries,
 * which keeps their numbering continuous.
 */
import * as z from 'zod'

import { type ClientDraftListItem, ClientDraftStatus } from '@/domain/client'

import { createRoutes, found, problem, readBody, readQuery, type ApiContext } from '../api/http'
import { paging, takePage } from '../api/paging'
import { signedInTrainer } from '../api/people'
import { addClient, figureFields } from '../clients/newClient'
import { containsWords } from '../exercises/search'
import { recordedSet } from '../workouts/writes'
import {
  changeEntries,
  clientDrafts,
  describeDraft,
  snapshotOf,
  type ClientDraftRow,
} from './drafts'

const newDraft = z.strictObject({
  id: z.uuid(),
  firstName: z.string().trim().min(1, 'Укажите имя').max(100, 'Имя — не больше 100 символов'),
  lastName: z.string().trim().max(100, 'Фамилия — не больше 100 символов').nullable(),
})

/**
 * Thanks to partial, a device can send just the fields that changed. Null is a value of its own
 * here: it clears a nullable field, while a field left out isn't part of the update.
 */
const clientData = z
  .strictObject({
    ...figureFields,
    contraindications: z.array(z.string()),
    goalId: z.literal([1, 2, 3, 4]),
    levelId: z.literal([1, 2, 3]),
    trainerNote: z.string().nullable(),
  })
  .partial()

const newEntry = z.strictObject({
  entryId: z.uuid(),
  source: z.enum(['trainer', 'system']),
  exerciseId: z.string(),
})

const introSet = recordedSet.extend({
  id: z.string(),
  feedbackModeId: z.literal([0, 1, 2]).nullable(),
})

/**
 * The sets and the note replace the former ones as a whole. Only the order may be left out, and
 * the entry then keeps its place.
 */
const entryContent = z.strictObject({
  sets: z.array(introSet),
  note: z.string().nullable(),
  order: z.int().min(1).optional(),
})

/**
 * Query values arrive as text, so the status has to be coerced to a number before it can equal a
 * draft's statusId.
 */
const filters = z.strictObject({
  ...paging(20, 100),
  searchTerm: z.string().default(''),
  statusId: z.coerce.number().int().optional(),
})

const now = (): string => new Date().toISOString()

function ownDraft(context: ApiContext): ClientDraftRow {
  const trainer = signedInTrainer(context)
  const draft = clientDrafts.get(context.req.param('id') ?? '')
  return found(draft?.trainerId === trainer.id ? draft : undefined, 'Вводная тренировка')
}

/**
 * A completed draft can still be edited. Only conversion closes it, since the client record then
 * has its own copy of the data.
 */
function editableDraft(context: ApiContext): ClientDraftRow {
  const draft = ownDraft(context)
  if (draft.statusId !== ClientDraftStatus.Converted) return draft
  throw problem(409, { detail: 'Вводная уже стала карточкой клиента' })
}

/**
 * Devices choose the ids, and repeat writes after lost answers: a repeated write succeeds without an
 * effect.
 */
export const routes = createRoutes()

routes.get('/client-drafts', (context) => {
  const trainer = signedInTrainer(context)
  const { searchTerm, statusId, ...page } = readQuery(context, filters)
  // The search runs on the full name from describeDraft, as rows don't store it. The timestamps
  // share one ISO format, so comparing them as text puts the newest first.
  const matching = clientDrafts
    .filter(
      (draft) =>
        draft.trainerId === trainer.id &&
        (statusId === undefined || draft.statusId === statusId) &&
        containsWords(describeDraft(draft).fullName, searchTerm),
    )
    .sort((a, b) => b.createdOnUtc.localeCompare(a.createdOnUtc))
  const items = takePage(matching, page).map((row): ClientDraftListItem => {
    // The inner statusId hides the filter of the same name, and draft is what remains of the
    // description after the person's fields.
    const { id, firstName, lastName, fullName, statusId, statusName, ...draft } = describeDraft(row)
    const { createdOnUtc, completedOnUtc, convertedClientId, introProtocol } = draft
    const exerciseCount = introProtocol.entries.length
    const person = { id, firstName, lastName, fullName, statusId, statusName }
    return { ...person, exerciseCount, createdOnUtc, completedOnUtc, convertedClientId }
  })
  // The total counts all matches, not just those on this page, so that a device can tell how many
  // pages there are.
  return context.json({ items, totalCount: matching.length })
})

routes.get('/client-drafts/:id', (context) => context.json(describeDraft(ownDraft(context))))

routes.post('/client-drafts', async (context) => {
  const trainer = signedInTrainer(context)
  const { id, firstName, lastName } = await readBody(context, newDraft)
  const existing = clientDrafts.get(id)
  // An id already used by another trainer is a conflict and not a repeat, so its draft is neither
  // returned nor changed.
  if (existing && existing.trainerId !== trainer.id) throw problem(409)
  // A repeat gets status 200 instead of 201 and writes nothing, so data entered since the first
  // request isn't reset to the defaults below.
  if (existing) return context.json(id)
  // An empty last name is stored as null. Goal 4 and level 1 are the starting values until the
  // trainer changes them.
  clientDrafts.put({
    id,
    trainerId: trainer.id,
    firstName,
    lastName: lastName || null,
    statusId: ClientDraftStatus.InProgress,
    age: null,
    height: null,
    startWeight: null,
    contraindications: [],
    goalId: 4,
    levelId: 1,
    trainerNote: null,
    introProtocol: { startedOnUtc: now(), completedOnUtc: null, entries: [] },
    convertedClientId: null,
    createdOnUtc: now(),
    completedOnUtc: null,
    convertedOnUtc: null,
  })
  return context.json(id, 201)
})

routes.patch('/client-drafts/:id', async (context) => {
  const { id } = editableDraft(context)
  // The parsed body goes straight into the update, so clientData alone decides which fields can be
  // changed here. Status, owner and workout aren't among them.
  clientDrafts.update(id, await readBody(context, clientData))
  return context.body(null, 204)
})

routes.post('/client-drafts/:id/intro/exercises', async (context) => {
  const draft = editableDraft(context)
  const { entryId, source, exerciseId } = await readBody(context, newEntry)
  const { entries } = draft.introProtocol
  // This comes before the exercise is looked up, so a repeat succeeds even if the exercise has
  // since left the library.
  if (entries.some(({ id }) => id === entryId)) return context.json(entryId)
  const exercise = found(snapshotOf(draft.trainerId, source, exerciseId), 'Упражнение')
  // The order 0 is only a placeholder: changeEntries numbers the entry by its place at the end of
  // the list.
  const entry = { id: entryId, order: 0, exercise, sets: [], note: null }
  changeEntries(draft, [...entries, { ...entry, createdOnUtc: now(), modifiedOnUtc: null }])
  return context.json(entryId, 201)
})

routes.patch('/client-drafts/:id/intro/exercises/:entryId', async (context) => {
  const draft = editableDraft(context)
  const { entries } = draft.introProtocol
  const former = found(
    entries.find(({ id }) => id === context.req.param('entryId')),
    'Упражнение вводной',
  )
  const { sets, note, order = former.order } = await readBody(context, entryContent)
  // Comparing by reference works because former was found in this same array.
  const others = entries.filter((entry) => entry !== former)
  const changed = { ...former, sets, note, modifiedOnUtc: now() }
  // The order counts from 1 among the final entries. With A, B, C and order 1 for C, the others
  // are A, B, and inserting at index 0 gives C, A, B. An order beyond the end puts the entry last.
  changeEntries(draft, others.toSpliced(order - 1, 0, changed))
  return context.body(null, 204)
})

routes.delete('/client-drafts/:id/intro/exercises/:entryId', (context) => {
  const draft = editableDraft(context)
  const { entries } = draft.introProtocol
  const remaining = entries.filter(({ id }) => id !== context.req.param('entryId'))
  // If nothing was removed, the write is skipped and the answer is still 204, so deleting twice
  // succeeds.
  if (remaining.length < entries.length) changeEntries(draft, remaining)
  return context.body(null, 204)
})

routes.post('/client-drafts/:id/intro/complete', (context) => {
  const { id, statusId, introProtocol } = editableDraft(context)
  // A second completion stops here and keeps the time of the first.
  if (statusId === ClientDraftStatus.Completed) return context.body(null, 204)
  // The draft and its protocol get the same moment, so their completion times agree.
  const completedOnUtc = now()
  clientDrafts.update(id, {
    statusId: ClientDraftStatus.Completed,
    completedOnUtc,
    introProtocol: { ...introProtocol, completedOnUtc },
  })
  return context.body(null, 204)
})

/** A repeated request returns the same client. */
routes.post('/client-drafts/:id/convert-to-client', (context) => {
  const draft = ownDraft(context)
  // This must come before the status check: a converted draft no longer has the completed status
  // and would get the 409 below.
  if (draft.convertedClientId) return context.json(draft.convertedClientId)
  if (draft.statusId !== ClientDraftStatus.Completed) {
    throw problem(409, { detail: 'Сначала завершите вводную тренировку' })
  }
  const { firstName, lastName, age, height, startWeight, goalId, levelId } = draft
  const { contraindications, introProtocol, trainerNote } = draft
  // The client is created first because the draft needs its id. Nothing is awaited between the
  // check above and the update below, so within one process a second request can't slip in and
  // create another client.
  const { id: convertedClientId } = addClient(
    draft.trainerId,
    { firstName, lastName, age, height, startWeight, goalId, levelId },
    { contraindications, introProtocol, trainerNote },
  )
  const convertedOnUtc = now()
  const statusId = ClientDraftStatus.Converted
  clientDrafts.update(draft.id, { statusId, convertedClientId, convertedOnUtc })
  return context.json(convertedClientId, 201)
})
