import { runInStep } from '@/core/tabsInStep'

import { PATIENCE } from './identityServer'
import type { LeaseGuard } from './lease'
import { readStoredWebTokens } from './webTokenStorage'

export const WEB_SESSION_LOCK_NAME = 'palvano.auth.web-session'
/** Longer than another tab holds the lock for a refresh with all its requests. */
const WAIT = 4 * PATIENCE

const GENERATION_KEY = 'palvano.auth.token-generation'

const lockGuard: LeaseGuard = { assertOwned: () => Promise.resolve() }

const currentGeneration = (): string => readStoredWebTokens()?.generation ?? ''

const runWithLatestTokens = <T>(callback: (guard: LeaseGuard) => Promise<T>, guard: LeaseGuard) =>
  runInStep(GENERATION_KEY, currentGeneration, () => callback(guard))

/**
 * Lets one tab at a time read, refresh and write the stored tokens. `waitMs` limits the wait for the lock,
 * not the time of holding it. Not re-entrant: pass the guard to functions called inside.
 */
export async function withWebSessionLock<T>(
  callback: (guard: LeaseGuard) => Promise<T>,
  waitMs = WAIT,
): Promise<T> {
  if (!('locks' in navigator)) {
    const { withIndexedDbLease } = await import('./lease') // only browsers without Web Locks need it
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
