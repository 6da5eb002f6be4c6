import { runInStep } from '@/core/tabsInStep'

import { PATIENCE } from './identityServer'
import type { LeaseGuard } from './lease'
import { readStoredWebTokens } from './webTokenStorage'

export const WEB_SESSION_LOCK_NAME = 'palvano.auth.web-session'
/** Longer than another tab needs to refresh the tokens, or to ask whether the session still stands. */
const WAIT = 4 * PATIENCE

const GENERATION_KEY = 'palvano.auth.token-generation'

const lockGuard: LeaseGuard = { assertOwned: () => Promise.resolve() }

const currentGeneration = (): string => readStoredWebTokens()?.generation ?? ''

const runWithLatestTokens = <T>(callback: (guard: LeaseGuard) => Promise<T>, guard: LeaseGuard) =>
  runInStep(GENERATION_KEY, currentGeneration, () => callback(guard))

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
    return withIndexedDbLease(
      WEB_SESSION_LOCK_NAME,
      (guard) => runWithLatestTokens(callback, guard),
      lease,
    )
  }
  const signal = AbortSignal.timeout(waitMs)
  return navigator.locks.request(WEB_SESSION_LOCK_NAME, { signal }, () =>
    runWithLatestTokens(callback, lockGuard),
  )
}
