import { expect, test } from 'vitest'

import type { OutboxOp } from '@/core/outbox'
import { listDueOps } from '@/core/outbox/drain'
import { startFakeOutbox } from '@/testing/fakeOutbox'

import { draftWrites } from './offlineWrites'

test.each<[string, Partial<OutboxOp>, string[]]>([
  ['waits for its next try', { nextRetryAt: 2000 }, []],
  ['is being sent', { status: 'syncing' }, []],
  ['was refused', { status: 'failed' }, ['younger']],
  ['is of another draft', { nextRetryAt: 2000, body: { id: 'another' } }, ['younger']],
  ['can go itself', {}, ['older', 'younger']],
])('a draft’s younger write when the older one %s', async (_, state, expected) => {
  const { enqueue } = await startFakeOutbox([draftWrites], () => undefined)
  const base = await enqueue('client-drafts')
  const queue: OutboxOp[] = [
    { ...base, opId: 'younger', path: 'client-drafts/draft/intro/exercises', capturedAt: '2' },
    { ...base, opId: 'older', body: { id: 'draft' }, capturedAt: '1', ...state },
  ]
  expect(listDueOps(queue, base, 1000).map(({ opId }) => opId)).toEqual(expected)
})

test('it refreshes what shows it', async () => {
  const { findStale } = await startFakeOutbox([draftWrites], () => undefined)
  const keys = [['client-drafts', 'list'], ['clients'], ['dashboard']]
  const stale = await findStale(keys, 'client-drafts/draft/intro/complete', {})
  expect(stale).toEqual([['client-drafts', 'list'], ['clients']])
})
