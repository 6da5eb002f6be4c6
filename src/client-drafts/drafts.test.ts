/*
 * Runs the drafts' hooks, the outbox and the device's copies together against a fake service. Each
 * test calls open, which resets the shared variables, signs in and starts both syncs; then it
 * writes through the hooks and polls what the page shows, what is queued and what the service has
 * received. The answer function plays the service: its flags make it absent, refusing or
 * unreadable, and known holds its drafts. Other devices are imitated by changing known directly.
 */
import { deleteDB } from 'idb'
import { afterEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'

import { markServerDegraded, markServerHealthy } from '@/core/connectivity'
import { describeWrites, getOpsForScope, requestOutboxSync, startOutboxSync } from '@/core/outbox'
import type { ClientDraft } from '@/domain/client'
import { ExerciseType, type SystemExercise } from '@/domain/exercise'
import { openScreen } from '@/testing/fakeService'
import { signInAsTrainer } from '@/testing/fakeSession'

import { changeCopy, readCopies, type DraftWrite } from './deviceCopies'
import { addExercise, changeExercise } from './draftChanges'
import { draftWrites } from './offlineWrites'
import { useClientDraft, useClientDrafts } from './queries'
import { emptyIntroSet, newClientDraft } from './records'
import { startDraftSync } from './start'
import { sweepDraftCopies } from './sweep'
import {
  useAddIntroExercise,
  useCompleteIntro,
  useCreateClientDraft,
  useDeleteIntroExercise,
  usePatchClientDraft,
  useUpdateIntroExercise,
} from './writes'

const squat: SystemExercise = {
  id: 'squat',
  name: 'Присед',
  exerciseTypeId: ExerciseType.Strength,
  exerciseTypeName: 'Силовое',
  muscleGroups: [],
  equipmentTypeId: null,
  equipmentTypeName: null,
  description: null,
  aliases: [],
}

/** Requests that the service has received. */
let received: [path: string, body: Record<string, unknown>][]
/**
 * Asked before a write is recorded, so refused requests never appear in received.
 */
let isRefused: (path: string, body: Record<string, unknown>) => boolean
let isAway: boolean
/** Whether drafts can't be read. */
let isUnreadable: boolean
/**
 * Copied to isUnreadable once a write to an exercise has been accepted, so that the write arrives
 * and only the readings after it fail.
 */
let becomesUnreadable: boolean
/** The drafts in the service. */
let known: ClientDraft[]

/** Replaces the content as a whole. */
function storeExercise(path: string, { sets, note }: Record<string, unknown>): void {
  // Changes the entry inside known itself, so the next reading of the draft returns it. Bodies
  // without sets change nothing here.
  const entry = known
    .flatMap(({ introProtocol }) => introProtocol.entries)
    .find(({ id }) => path.endsWith(`/${id}`))
  if (entry && sets) Object.assign(entry, { sets, note })
}

/**
 * The order of the checks matters: absence comes before everything else, and readings are answered
 * before refusals are considered. A request without a body is a reading only if its path has two
 * parts, as in client-drafts/id; the deletion of an exercise has no body either, but a longer
 * path.
 */
function answer(path: string, body: unknown): Response | undefined {
  if (isAway) return new Response(null, { status: 503 })
  // The service's list is always empty, so every row that a test sees comes from the device.
  if (path.startsWith('client-drafts?')) return Response.json({ items: [], totalCount: 0 })
  const draft = known.find(({ id }) => path === `client-drafts/${id}`)
  if (!body && path.split('/').length === 2) {
    if (isUnreadable) return new Response(null, { status: 500 })
    return draft ? Response.json(draft) : new Response(null, { status: 404 })
  }
  if (!path.startsWith('client-drafts')) return undefined
  const sent = (body || {}) as Record<string, unknown>
  if (isRefused(path, sent)) return Response.json({ detail: 'Не больше 500 кг' }, { status: 400 })
  received.push([path, sent])
  // A created draft must be known, because sending an exercise's change first reads the draft.
  // Other writes to drafts are only recorded, apart from the content of exercises.
  if (path === 'client-drafts') {
    const { id, firstName } = sent
    known.push(newClientDraft(String(id), { firstName: String(firstName), lastName: null }))
  }
  storeExercise(path, sent)
  if (path.includes('/intro/exercises/')) isUnreadable = becomesUnreadable
  return undefined
}

/**
 * The detail hook is created once with this ref, and show points it at a draft later.
 */
const shownId = ref<string>()

describeWrites([draftWrites])
// The tests wait in real time for queues and typing pauses, which can take longer than Vitest's
// default limit.
vi.setConfig({ testTimeout: 10_000 })

/**
 * Vue's composables need a component's setup, so all of them are created there together and the
 * tests use what they return.
 */
function setup() {
  return {
    create: useCreateClientDraft().mutateAsync,
    patch: usePatchClientDraft().mutateAsync,
    add: useAddIntroExercise().mutateAsync,
    update: useUpdateIntroExercise().mutateAsync,
    remove: useDeleteIntroExercise().mutateAsync,
    complete: useCompleteIntro().mutateAsync,
    list: useClientDrafts({ page: 1, pageSize: 50 }),
    shown: useClientDraft(shownId),
  }
}

/**
 * The variables are reset before signing in, since requests are answered from them from then on.
 * The database goes first, too, so that writes left by the former test aren't sent in this one.
 */
async function open() {
  received = []
  known = []
  isAway = false
  isUnreadable = false
  becomesUnreadable = false
  isRefused = () => false
  shownId.value = undefined
  await deleteDB('palvano-outbox')
  const { auth } = await signInAsTrainer(answer)
  const { result, queryClient } = await openScreen(setup)
  startOutboxSync(auth, queryClient)
  startDraftSync()
  const scope = auth.durableAuthorizationScopeId ?? ''
  return {
    ...result,
    scope,
    show(id: string) {
      shownId.value = id
      return result.shown
    },
    readQueue: () => getOpsForScope(scope),
  }
}

/**
 * Sets both sides: requests get a 503, and the application already knows of it without having to
 * fail first.
 */
const goAway = (): void => {
  isAway = true
  markServerDegraded()
}
/**
 * The service must answer again before the sync is requested, or the queued writes would meet
 * another 503.
 */
const comeBack = async (): Promise<void> => {
  isAway = false
  markServerHealthy()
  await requestOutboxSync()
}
const setOf = (weight: number) => ({ ...emptyIntroSet(1), weight })
/**
 * Replaces ids of five groups joined by hyphens, such as random UUIDs, with '#'. The single hyphen
 * in client-drafts isn't enough for a match.
 */
const pathsOf = () => received.map(([path]) => path.replaceAll(/[\w]+(-[\w]+){4}/g, '#'))

// The connectivity state lives outside the variables that open resets, and a test may end while
// the service is away.
afterEach(() => markServerHealthy())

test('a session without the service is shown at once, and arrives in order', async () => {
  const { create, add, update, patch, complete, list, show, readQueue } = await open()
  goAway()
  // The spaces are there on purpose: the name is expected trimmed, and the blank last name as
  // null.
  const id = await create({ firstName: ' Олег ', lastName: ' ' })
  const entryId = await add({ draftId: id, source: 'system', exercise: squat })
  // Started without waiting for each other, as while typing.
  await Promise.all([
    update({ draftId: id, entryId, data: { sets: [setOf(60)] } }),
    update({ draftId: id, entryId, data: { note: 'Колени' } }),
    patch({ draftId: id, data: { age: 3 } }),
    patch({ draftId: id, data: { age: 34 } }),
    patch({ draftId: id, data: { height: 180 } }),
    complete(id),
  ])

  const row = () => list.data.value?.items[0]
  await expect.poll(row).toMatchObject({ fullName: 'Олег', exerciseCount: 1, statusId: 2 })
  expect(row()?.localSyncState).toBe('pending')
  const { data } = show(id)
  await expect.poll(() => data.value).toMatchObject({ age: 34, height: 180, lastName: null })

  // Eight writes arrive as five requests. The two changes of the exercise are joined into one, and
  // so are the three patches, where age 34 replaces the 3 typed before it. The completion goes
  // last.
  await comeBack()
  await expect
    .poll(pathsOf)
    .toEqual([
      'client-drafts',
      'client-drafts/#/intro/exercises',
      'client-drafts/#/intro/exercises/#',
      'client-drafts/#',
      'client-drafts/#/intro/complete',
    ])
  expect(received[2]?.[1]).toMatchObject({ sets: [{ weight: 60, reps: null }], note: 'Колени' })
  expect(received[3]?.[1]).toEqual({ age: 34, height: 180 })
  await expect.poll(readQueue).toEqual([])
})

test('what another device has changed meanwhile stays', async () => {
  const { update, patch, show } = await open()
  const draft = newClientDraft(crypto.randomUUID(), { firstName: 'Олег', lastName: null })
  const { draft: begun } = addExercise(draft, 'entry', { source: 'system', exercise: squat })
  known = [begun]
  const { data } = show(draft.id)
  await expect.poll(() => data.value).toEqual(begun)

  goAway()
  await patch({ draftId: draft.id, data: { height: 178 } })
  await update({ draftId: draft.id, entryId: 'entry', data: { sets: [setOf(60)] } })
  // Starts from the draft as it was before this device's changes, so neither device has seen the
  // other's sets.
  const elsewhere = changeExercise(begun, 'entry', { sets: [setOf(40), setOf(45)], note: 'Колени' })
  known = elsewhere ? [{ ...elsewhere.draft, trainerNote: 'Боится штанги' }] : []
  await comeBack()
  await expect.poll(() => received).toHaveLength(2)
  expect(received[0]?.[1]).toEqual({ height: 178 })
  // The stored sets keep their places and this device's set is appended as number 3. The note
  // comes from the other device, because the queued change contains none.
  const sets = [40, 45, 60].map((weight, index) => ({ weight, setNumber: index + 1 }))
  expect(received[1]?.[1]).toMatchObject({ sets, note: 'Колени', order: 1 })
  await expect.poll(() => data.value?.trainerNote).toBe('Боится штанги')
})

test('a change that has arrived is not sent again, though nothing can be read after it', async () => {
  const { update, show, readQueue } = await open()
  const draft = newClientDraft(crypto.randomUUID(), { firstName: 'Олег', lastName: null })
  known = [addExercise(draft, 'entry', { source: 'system', exercise: squat }).draft]
  const { data } = show(draft.id)
  await expect.poll(() => data.value).toEqual(known[0])
  // The draft can still be read before the change is sent; only the reading that checks for
  // overwritten sets fails. If that failure counted as the write's own, the write would stay in
  // the queue and be sent again.
  becomesUnreadable = true
  await update({ draftId: draft.id, entryId: 'entry', data: { sets: [setOf(60)] } })
  await expect.poll(() => received).toHaveLength(1)
  await expect.poll(readQueue).toEqual([])
})

test('what a tab has left behind is queued at the next opening, and no answer replaces it', async () => {
  const { scope, show } = await open()
  const draft = newClientDraft(crypto.randomUUID(), { firstName: 'Олег', lastName: null })
  known = [draft]
  const { data, refetch } = show(draft.id)
  await expect.poll(() => data.value).toEqual(draft)
  const path = `client-drafts/${draft.id}`
  const write = { path, body: { age: 34 }, dedupeKey: 'patch', capturedAt: '2030-01-01T10:00:00Z' }
  // Stores the change as a tab would leave it if closed before queueing: the copy has it, the
  // outbox doesn't.
  await changeCopy(
    scope,
    draft.id,
    (copy) => copy && { ...copy, draft: { ...draft, age: 34 }, unqueued: [write] },
  )
  // The service's draft has no age yet. It isn't even asked for while the copy has an unqueued
  // write.
  await refetch()
  expect(data.value?.age).toBe(34)

  startDraftSync()
  await expect.poll(() => received).toEqual([[path, { age: 34 }]])
  const [copy] = await readCopies(scope)
  expect(copy?.unqueued).toEqual([])
})

test('a deleted exercise takes its writes along, and a late one does not bring it back', async () => {
  const { create, add, update, remove, readQueue } = await open()
  const id = await create({ firstName: 'Олег', lastName: null })
  // Set after the creation, so that only the exercise's addition and its change are refused.
  isRefused = (path) => path.includes('exercises')
  const entryId = await add({ draftId: id, source: 'system', exercise: squat })
  await update({ draftId: id, entryId, data: { sets: [setOf(60)] } })
  await expect
    .poll(async () => (await readQueue()).map(({ status }) => status))
    .toEqual(['failed', 'failed'])

  // While the service is away the deletion can't be sent, so it can be seen in the queue.
  goAway()
  await Promise.all([
    update({ draftId: id, entryId, data: { note: 'Колени' } }),
    remove({ draftId: id, entryId }),
    update({ draftId: id, entryId, data: { note: 'Колени и плечо' } }),
  ])
  await new Promise((resolve) => setTimeout(resolve, 600)) // longer than typing pauses
  // Both refused writes are gone, and neither the change before the deletion nor the one after it
  // was queued.
  expect(await readQueue()).toMatchObject([{ method: 'DELETE', status: 'pending' }])
})

test('what was refused can be put right after the end, and the completion comes last', async () => {
  const { create, add, update, complete, show, readQueue } = await open()
  const id = await create({ firstName: 'Олег', lastName: null })
  const entryId = await add({ draftId: id, source: 'system', exercise: squat })
  const set = setOf(60)
  // Writes without sets are read as an empty string, because JSON.stringify(undefined) would give
  // no string to search.
  isRefused = (_, { sets }) => JSON.stringify(sets ?? '').includes('6000')
  await update({ draftId: id, entryId, data: { sets: [{ ...set, weight: 6000 }] } })
  await complete(id)
  const { refusals, isEditable } = show(id)
  await expect
    .poll(() => refusals.value)
    .toMatchObject([{ subject: 'Присед', reason: 'Не больше 500 кг' }])
  expect(isEditable.value).toBe(true)
  // Only the creation and the addition have arrived. The completion waits for every other write of
  // its draft, even a refused one.
  expect(received).toHaveLength(2)

  // The corrected set takes the place of the refused one, which empties the queue and lets the
  // completion go.
  await update({ draftId: id, entryId, data: { sets: [set] } })
  await expect.poll(readQueue).toEqual([])
  expect(pathsOf().slice(2)).toEqual([
    'client-drafts/#/intro/exercises/#',
    'client-drafts/#/intro/complete',
  ])
  expect(isEditable.value).toBe(true) // the correction can be finished
})

test('after a week the device forgets what has arrived, of everybody', async () => {
  const { scope } = await open()
  // The age is in days, and the values 1 and 8 lie on either side of the week.
  const put = (owner: string, firstName: string, age: number, unqueued: DraftWrite[] = []) => {
    const draft = newClientDraft(crypto.randomUUID(), { firstName, lastName: null })
    const changedAt = Date.now() - age * 24 * 60 * 60 * 1000
    return changeCopy(owner, draft.id, () => ({ draft, changedAt, unqueued }))
  }
  const write = { path: 'client-drafts', body: {}, dedupeKey: 'a', capturedAt: '' }
  await put(scope, 'Вчерашний', 1)
  await put(scope, 'Старый', 8)
  await put('another', 'Чужой', 8)
  // As old as the one before it, but kept: its write exists nowhere else.
  await put('another', 'Неотправленный', 8, [write])
  await sweepDraftCopies()
  const namesOf = async (owner: string) =>
    (await readCopies(owner)).map(({ draft }) => draft.firstName)
  expect(await namesOf(scope)).toEqual(['Вчерашний'])
  expect(await namesOf('another')).toEqual(['Неотправленный'])
})

test('an open page learns that its copy was deleted, and shows later changes', async () => {
  const { scope, show } = await open()
  const draft = newClientDraft(crypto.randomUUID(), { firstName: 'Олег', lastName: null })
  known = [draft]
  const { data, refetch } = show(draft.id)
  await expect.poll(() => data.value).toEqual(draft)
  // Times of 1 and 2 milliseconds after 1970 make the copy far older than a week, so the sweep
  // deletes it.
  for (const changedAt of [1, 2]) {
    await changeCopy(scope, draft.id, (copy) => copy && { ...copy, changedAt })
  }
  await sweepDraftCopies()
  // With the copy gone, the draft is read from the service again, and the page must show that
  // instead of the copy it held.
  known = [{ ...draft, age: 34 }]
  await refetch()
  await expect.poll(() => data.value?.age).toBe(34)
})
