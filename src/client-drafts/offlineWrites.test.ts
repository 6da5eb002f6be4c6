/*
 * Checks which queued writes of a draft may be sent, and which cached data a write makes stale.
 * The first two tests build a queue of an older and a younger write and ask listDueOps what is due
 * at time 1000. A next try at 2000 therefore keeps the older one back, and the question is whether
 * the younger one must wait with it.
 */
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
  // The younger write stands first, so the expected order can only come from capturedAt.
  const queue: OutboxOp[] = [
    { ...base, opId: 'younger', path: 'client-drafts/draft/intro/exercises', capturedAt: '2' },
    { ...base, opId: 'older', body: { id: 'draft' }, capturedAt: '1', ...state },
  ]
  expect(listDueOps(queue, base, 1000).map(({ opId }) => opId)).toEqual(expected)
})

/**
 * The addition has the exercise's id in its body, the change has it in its path; both must be
 * recognised as 'press'.
 */
const ADDITION = { path: 'client-drafts/draft/intro/exercises', body: { entryId: 'press' } }
const CHANGE = { method: 'PATCH', path: 'client-drafts/draft/intro/exercises/press' } as const

// One server error lets the younger write pass, unless it depends on the older one or is the
// completion. So the addition of 'row' doesn't hold up 'press'.
test.each<[string, Partial<OutboxOp>, Partial<OutboxOp>, string[]]>([
  ['a change of something else', { path: 'client-drafts/draft' }, CHANGE, ['younger']],
  ['the creation of the draft', { path: 'client-drafts', body: { id: 'draft' } }, CHANGE, []],
  ['the addition of the same exercise', ADDITION, CHANGE, []],
  ['the addition of another', { ...ADDITION, body: { entryId: 'row' } }, CHANGE, ['younger']],
  ['a change of an exercise deleted since', CHANGE, { ...CHANGE, method: 'DELETE' }, []],
  ['a change', CHANGE, { path: 'client-drafts/draft/intro/complete' }, []],
])('what goes on while the service fails at %s', async (_, failing, next, expected) => {
  const { enqueue } = await startFakeOutbox([draftWrites], () => undefined)
  const base = await enqueue('client-drafts')
  const queue: OutboxOp[] = [
    { ...base, opId: 'older', capturedAt: '1', nextRetryAt: 2000, serverErrors: 1, ...failing },
    { ...base, opId: 'younger', capturedAt: '2', ...next },
  ]
  expect(listDueOps(queue, base, 1000).map(({ opId }) => opId)).toEqual(expected)
})

test('it refreshes what shows it', async () => {
  const { findStale } = await startFakeOutbox([draftWrites], () => undefined)
  const keys = [['client-drafts', 'list'], ['clients'], ['dashboard']]
  // The completion changes drafts and clients, so the dashboard's key must not be among the
  // results.
  const stale = await findStale(keys, 'client-drafts/draft/intro/complete', {})
  expect(stale).toEqual([['client-drafts', 'list'], ['clients']])
})
