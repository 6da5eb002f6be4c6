import { get, set } from './keyValues'
import { withTimeout } from './timeout'

const CATCH_UP_LIMIT = 500
const CATCH_UP_STEP = 10

/** Gives up after a while: a closed or blocked database must not keep the lock from being released. */
async function askDatabase<T>(ask: () => Promise<T>): Promise<T | undefined> {
  try {
    return await withTimeout(ask(), CATCH_UP_LIMIT, 'The object database does not answer')
  } catch {
    return undefined
  }
}

/** Stored instead of the state, which contains personal data and would stay after a sign-out. */
function digest(state: string): number {
  let sum = 0
  for (let index = 0; index < state.length; index += 1) {
    sum = (Math.imul(sum, 31) + state.charCodeAt(index)) | 0
  }
  return sum
}

/**
 * Runs work under a lock that reads local storage. A tab may get the lock before it sees the former
 * holder's writes to local storage, so this waits for them. An object database, which has no such delay,
 * holds a digest of the latest state.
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
