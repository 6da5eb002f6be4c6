import { withIndexedDbLease, type LeaseGuard } from './lease'

export const WEB_SESSION_LOCK_NAME = 'palvano.auth.web-session'
const WAIT = 3000

const lockGuard: LeaseGuard = { assertOwned: () => Promise.resolve() }

/**
 * One tab at a time reads, refreshes and writes the stored tokens. The wait is for getting the
 * lock, not for holding it. Not re-entrant: what runs inside takes the guard along.
 */
export async function withWebSessionLock<T>(
  callback: (guard: LeaseGuard) => Promise<T>,
  waitMs = WAIT,
): Promise<T> {
  if (!('locks' in navigator)) {
    return withIndexedDbLease(WEB_SESSION_LOCK_NAME, callback, { waitTimeoutMs: waitMs })
  }
  const waiting = new AbortController()
  const timer = setTimeout(() => waiting.abort(), waitMs)
  try {
    return await navigator.locks.request(
      WEB_SESSION_LOCK_NAME,
      { signal: waiting.signal },
      async () => {
        clearTimeout(timer)
        return callback(lockGuard)
      },
    )
  } finally {
    clearTimeout(timer)
  }
}
