import { get, set } from 'idb-keyval'

import { withTimeout } from '@/core/timeout'

import { PATIENCE } from './identityServer'
import type { LeaseGuard } from './lease'
import { readStoredWebTokens } from './webTokenStorage'

export const WEB_SESSION_LOCK_NAME = 'palvano.auth.web-session'
/** Longer than another tab needs to refresh the tokens, or to ask whether the session still stands. */
const WAIT = 4 * PATIENCE

const GENERATION_KEY = 'palvano.auth.token-generation'
const CATCH_UP_LIMIT = 500
const CATCH_UP_STEP = 10

const lockGuard: LeaseGuard = { assertOwned: () => Promise.resolve() }

/** A database that is closed or stuck may not stop the lock from being given back. */
async function askDatabase<T>(ask: () => Promise<T>): Promise<T | undefined> {
  try {
    return await withTimeout(ask(), CATCH_UP_LIMIT, 'The object database does not answer')
  } catch {
    return undefined
  }
}

const currentGeneration = (): string => readStoredWebTokens()?.generation ?? ''

/**
 * Browsers carry the local storage from tab to tab a little later than the lock: the object
 * database, which they keep in step, tells which tokens the last holder left behind.
 */
async function catchUpWithOtherTabs(): Promise<string | undefined> {
  const latest = await askDatabase(() => get<string>(GENERATION_KEY))
  const deadline = Date.now() + CATCH_UP_LIMIT
  const isBehind = (): boolean => latest !== undefined && currentGeneration() !== latest
  while (isBehind() && Date.now() < deadline) {
    await new Promise((resolve) => setTimeout(resolve, CATCH_UP_STEP))
  }
  return latest
}

async function runInStep<T>(callback: (guard: LeaseGuard) => Promise<T>, guard: LeaseGuard) {
  const latest = await catchUpWithOtherTabs()
  try {
    return await callback(guard)
  } finally {
    const after = currentGeneration()
    if (after !== latest) await askDatabase(() => set(GENERATION_KEY, after))
  }
}

/**
 * One tab at a time reads, refreshes and writes the stored tokens. The wait is for getting the
 * lock, not for holding it. Not re-entrant: what runs inside takes the guard along.
 */
export async function withWebSessionLock<T>(
  callback: (guard: LeaseGuard) => Promise<T>,
  waitMs = WAIT,
): Promise<T> {
  if (!('locks' in navigator)) {
    const { withIndexedDbLease } = await import('./lease') // few browsers need it
    const lease = { waitTimeoutMs: waitMs }
    return withIndexedDbLease(WEB_SESSION_LOCK_NAME, (guard) => runInStep(callback, guard), lease)
  }
  const signal = AbortSignal.timeout(waitMs)
  return navigator.locks.request(WEB_SESSION_LOCK_NAME, { signal }, () =>
    runInStep(callback, lockGuard),
  )
}
