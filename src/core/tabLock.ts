/** Does the work, unless this tab or another one is at it already: then nothing is returned. */
export function runUnlessHeld<Result>(
  lock: string,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  const locks: LockManager | undefined = navigator.locks
  if (!locks) return work()
  return locks.request(lock, { ifAvailable: true }, async (held) => (held ? work() : undefined))
}
