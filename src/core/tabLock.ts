/** Older browsers have no locks: there, tabs don't know of each other. */
export const hasTabLocks = (): boolean => 'locks' in navigator

/** Does the work, unless this tab or another one is at it already: then nothing is returned. */
export function runUnlessHeld<Result>(
  lock: string,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  if (!hasTabLocks()) return work()
  return navigator.locks.request(lock, { ifAvailable: true }, async (held) =>
    held ? work() : undefined,
  )
}

/** Does the work when no tab is at it any more. */
export const runWhenFree = <Result>(lock: string, work: () => Promise<Result>): Promise<Result> =>
  hasTabLocks() ? navigator.locks.request(lock, work) : work()
