import { get, set } from './keyValues'
import { withTimeout } from './timeout'

const CATCH_UP_LIMIT = 500
const CATCH_UP_STEP = 10

/** A database that is closed or stuck may not stop a lock from being given back. */
async function askDatabase<T>(ask: () => Promise<T>): Promise<T | undefined> {
  try {
    return await withTimeout(ask(), CATCH_UP_LIMIT, 'The object database does not answer')
  } catch {
    return undefined
  }
}

/** Tells states apart, and nothing of what is in them: it stays when the person has gone. */
function digest(state: string): number {
  let sum = 0
  for (let index = 0; index < state.length; index += 1) {
    sum = (Math.imul(sum, 31) + state.charCodeAt(index)) | 0
  }
  return sum
}

/**
 * For work under a lock that shares the local storage with other tabs. Browsers carry that from tab
 * to tab a little later than the lock: the object database, which they keep in step, tells in which
 * state the last holder left it.
 */
export async function runInStep<T>(
  key: string,
  readState: () => string,
  work: () => T | Promise<T>,
): Promise<T> {
  const latest = await askDatabase(() => get<unknown>(key))
  const deadline = Date.now() + CATCH_UP_LIMIT
  const isBehind = (): boolean => typeof latest === 'number' && digest(readState()) !== latest
  while (isBehind() && Date.now() < deadline) {
    await new Promise((resolve) => setTimeout(resolve, CATCH_UP_STEP))
  }
  try {
    return await work()
  } finally {
    const after = digest(readState())
    if (after !== latest) await askDatabase(() => set(key, after))
  }
}
