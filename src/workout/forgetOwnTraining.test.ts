import { expect, test } from 'vitest'

import { createAppQueryClient } from '@/core/queryClient'
import { startFakeOutbox } from '@/testing/fakeOutbox'

import { emptyDraft, listDrafts, toDraftKey, writeDraft } from './drafts/storage'
import { forgetOwnTraining } from './forgetOwnTraining'
import { workoutWrites } from './offlineWrites'

test('what a trainer has recorded for clients stays when their own training goes', async () => {
  const { enqueue, readQueue } = await startFakeOutbox([workoutWrites], () => undefined)
  const [{ authorizationScopeId: scope }] = await Promise.all([
    enqueue('workout-results/by-trainer'),
    enqueue('my-training/workout-results'),
    enqueue('my-training/workout-results/skip'),
  ])
  for (const mode of ['trainer', 'self'] as const) {
    const place = { mode, programId: 'program', dayId: 'day', date: '2030-05-01' }
    writeDraft(toDraftKey(scope, place), emptyDraft())
  }
  await forgetOwnTraining(createAppQueryClient(), scope)
  expect(await readQueue()).toMatchObject([{ path: 'workout-results/by-trainer' }])
  expect(listDrafts(scope).map(({ place }) => place.mode)).toEqual(['trainer'])
})
