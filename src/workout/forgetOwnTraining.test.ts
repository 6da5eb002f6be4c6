/*
 * Checks that removing a trainer's own training leaves alone what they recorded for clients. Each
 * test stores the same kinds of data for both sides, runs the removal and expects only the
 * trainer's side to remain. The first covers queued writes, drafts and kept films, the second
 * results already delivered.
 */
import { expect, test } from 'vitest'

import { createAppQueryClient } from '@/core/queryClient'
import { keepFile, listKeptFiles } from '@/core/uploads/keptFiles'
import { startFakeOutbox } from '@/testing/fakeOutbox'
import { signInAsTrainer } from '@/testing/fakeSession'

import {
  emptyDraft,
  isDraftKey,
  listDrafts,
  toDraftKey,
  toExercisePlace,
  writeDraft,
} from './drafts/storage'
import { forgetOwnAnswers, forgetOwnTraining } from './forgetOwnTraining'
import { workoutWrites } from './offlineWrites'
import { readDelivered } from './results/deliveredWrites'
import { useResultWrites } from './results/resultWrites'

test('what a trainer has recorded for clients stays when their own training goes', async () => {
  await signInAsTrainer(() => undefined)
  const { enqueue, readQueue } = await startFakeOutbox([workoutWrites], () => undefined)
  // One write for a client and two of the trainer's own, told apart only by their paths. All
  // belong to the same signed-in person, so the scope of the first serves for the drafts as well.
  const [{ authorizationScopeId: scope }] = await Promise.all([
    enqueue('workout-results/by-trainer'),
    enqueue('my-training/workout-results'),
    enqueue('my-training/workout-results/skip'),
  ])
  for (const mode of ['trainer', 'self'] as const) {
    const place = { mode, programId: 'program', dayId: 'day', date: '2030-05-01' }
    const draft = toDraftKey(scope, place)
    writeDraft(draft, emptyDraft())
    const film = { stagedId: mode, name: 'film.mp4', mimeType: 'video/mp4', size: 4 }
    // The film's place is derived from the draft's key, and by that place the removal finds out
    // whose film it is.
    const keptAt = new Date().toISOString()
    // eslint-disable-next-line no-await-in-loop
    await keepFile({ ...film, place: toExercisePlace(draft, 'bench'), keptAt })
  }
  await forgetOwnTraining(createAppQueryClient(), scope)
  expect(await readQueue()).toMatchObject([{ path: 'workout-results/by-trainer' }])
  expect(listDrafts(scope).map(({ place }) => place.mode)).toEqual(['trainer'])
  // The list of kept files isn't limited to a scope, so others are filtered out first.
  const films = (await listKeptFiles()).filter(({ place }) => isDraftKey(scope, place))
  expect(films.map(({ stagedId }) => stagedId)).toEqual(['trainer'])
})

test('own results go even if no answer of the service contains them yet', async () => {
  const { auth } = await signInAsTrainer(() => undefined)
  const results = useResultWrites()
  const write = {
    method: 'POST' as const,
    body: {},
    capturedAt: new Date().toISOString(),
    status: 'syncing' as const,
    lastError: null,
  }
  // Nothing is loaded from the service here, so these results exist only as delivered writes.
  for (const path of ['workout-results/by-trainer', 'my-training/workout-results']) {
    const op = { ...write, opId: path, path }
    // eslint-disable-next-line no-await-in-loop
    await results.keepDelivered({ op, serverId: '1' }, true)
  }
  await forgetOwnAnswers(createAppQueryClient())
  expect(results.all).toMatchObject([{ path: 'workout-results/by-trainer' }])
  // The stored copies must be gone too, not just those in memory, or they could come back later.
  const left = await readDelivered(auth.durableAuthorizationScopeId ?? '')
  expect(left).toMatchObject([{ path: 'workout-results/by-trainer' }])
})
