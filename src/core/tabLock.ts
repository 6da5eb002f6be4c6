/** Without Web Locks, the functions below don't coordinate tabs. */
export const hasTabLocks = (): boolean => 'locks' in navigator

/** Does the work unless any tab holds the lock; then resolves to undefined. */
export function runUnlessHeld<Result>(
  lock: string,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  if (!hasTabLocks()) return work()
  return navigator.locks.request(lock, { ifAvailable: true }, async (held) =>
    held ? work() : undefined,
  )
}

/** Waits for the lock. */
export const runWhenFree = <Result>(lock: string, work: () => Promise<Result>): Promise<Result> =>
  hasTabLocks() ? navigator.locks.request(lock, work) : work()
