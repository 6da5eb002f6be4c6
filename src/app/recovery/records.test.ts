/*
 * Checks the two records that limit automatic reloads: one in local storage for all tabs, one in
 * session storage for a single tab. Both must be stored before a reload can be claimed, and a
 * damaged shared record reads as none.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import {
  beginBuildRecoveryEpoch,
  claimTabReload,
  ensureTabReloadRecord,
  markEpochReloadRequested,
  readBuildRecoveryEpoch,
} from './records'

const KEY = 'palvano:pwa-build-recovery:v1'
const pair = { fromBuildId: 'one', targetBuildId: 'two' }
const request = { ...pair, reason: 'service-worker-update' } as const

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})

test('a release gets one reload by itself, from whichever release and tab', () => {
  const first = beginBuildRecoveryEpoch(request)
  expect(first && markEpochReloadRequested(first)?.attemptCount).toBe(1)
  // The target is the same, so the stored record comes back with its count of 1 and its old
  // fromBuildId; the next claim therefore fails.
  const again = beginBuildRecoveryEpoch({ ...request, fromBuildId: 'zero' })
  expect(again?.attemptCount).toBe(1)
  expect(again && markEpochReloadRequested(again)).toBeNull()
  // Another target replaces the record and counts from 0 again.
  const next = beginBuildRecoveryEpoch({ ...request, targetBuildId: 'three' })
  expect(next && markEpochReloadRequested(next)?.attemptCount).toBe(1)

  // A claim needs a record for this pair, which ensureTabReloadRecord writes with count 0.
  expect(claimTabReload(pair)).toBeNull()
  ensureTabReloadRecord(pair)
  expect([claimTabReload(pair)?.attemptCount, claimTabReload(pair)]).toEqual([1, null])
})

test.each([
  [{}, 'two'],
  [{ attemptCount: 2 }, 'two'],
  [{ attemptCount: -1 }, undefined],
  [{ activationAttemptCount: 0.5 }, undefined],
  [{ version: 2 }, undefined],
  [{ fromBuildId: 'two' }, undefined],
  [{ targetBuildId: 'x'.repeat(129) }, undefined],
  [{ phase: 'asleep' }, undefined],
])('a record with %o leads to %s', (changes, target) => {
  const record = beginBuildRecoveryEpoch(request)
  localStorage.setItem(KEY, JSON.stringify({ ...record, ...changes }))
  expect(readBuildRecoveryEpoch()?.targetBuildId).toBe(target)
})

test('where nothing can be remembered, nothing begins', () => {
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  expect([beginBuildRecoveryEpoch(request), ensureTabReloadRecord(pair)]).toEqual([null, null])
})
