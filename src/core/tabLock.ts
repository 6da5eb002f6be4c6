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
