/*
 * Checks against the real `localStorage` that `getSessionId` returns a young session unchanged and
 * otherwise replaces both the id and its start.
 */
import { beforeEach, expect, test } from 'vitest'

import { getSessionId } from './visitor'

const MINUTE = 60_000
const KNOWN = 'sess_0123456789abcdef0123456789abcdef'

// Importing `./visitor` already calls `getSessionId`, so the storage may hold a session before the
// first case.
beforeEach(() => localStorage.clear())

// Exactly 30 minutes is already too old. 'yesterday' becomes NaN and '' becomes 0, and both count
// as no start.
test.each([
  { startedAt: () => String(Date.now() - 29 * MINUTE), isKept: true },
  { startedAt: () => String(Date.now() - 30 * MINUTE), isKept: false },
  { startedAt: () => 'yesterday', isKept: false },
  { startedAt: () => '', isKept: false },
])('a session lasts half an hour from its start ($isKept)', ({ startedAt, isKept }) => {
  const start = startedAt()
  localStorage.setItem('palvano_marketing_session_id', KNOWN)
  localStorage.setItem('palvano_marketing_session_started_at', start)
  const id = getSessionId()
  expect(id === KNOWN).toBe(isKept)
  expect(localStorage.getItem('palvano_marketing_session_id')).toBe(id)
  expect(localStorage.getItem('palvano_marketing_session_started_at') === start).toBe(isKept)
})
