import { ApiError, isNetworkFailure } from './errors'
import { withTimeout } from './timeout'

/** Milliseconds for finding out, after a lost answer, whether the write was done. */
export const LOOK_TIME = 5000

interface Creation<Input, Before, Answer> {
  /** Must be equal for repeated tries of the same creation. */
  toKey: (input: Input) => string
  /** The state before the try, by which `find` recognises the new record. */
  remember: (input: Input) => Before | Promise<Before>
  send: (input: Input, before: Before) => Promise<Answer>
  find: (input: Input, before: Before) => Promise<Answer | undefined>
}

/**
 * Prevents duplicates when the answer to a creation is lost: the record may exist all the same. It is
 * looked for at once, and again before the next try.
 */
export function createOnce<Input, Before, Answer>({
  toKey,
  remember,
  send,
  find,
}: Creation<Input, Before, Answer>): (input: Input) => Promise<Answer> {
  /** Creations with an unknown outcome, by key. */
  const lost = new Map<string, { before: Before }>()

  return async (input) => {
    const key = toKey(input)
    const doubt = lost.get(key)
    let answer = doubt && (await find(input, doubt.before))
    if (answer === undefined) {
      const before = await remember(input)
      try {
        answer = await send(input, before)
      } catch (error) {
        if (!isNetworkFailure(error)) throw error
        lost.set(key, { before })
        const look = withTimeout(find(input, before), LOOK_TIME, 'Still looking')
        answer = await look.catch(() => undefined)
        if (answer === undefined) throw error
      }
    }
    lost.delete(key)
    return answer
  }
}

/**
 * Deletes a record. Rejects only if it may still exist: a 404 counts as deleted, and after a lost answer
 * `isThere` is asked.
 */
export async function removeSurely(
  send: () => Promise<void>,
  isThere: () => Promise<boolean>,
): Promise<void> {
  try {
    await send()
  } catch (error) {
    if (error instanceof ApiError && error.status === 404) return
    if (!isNetworkFailure(error)) throw error
    if (await withTimeout(isThere(), LOOK_TIME, 'Still looking').catch(() => true)) throw error
  }
}

/** `removeSurely` for a record that a list contains: after a lost answer, the list is read. */
export const deleteSurely = (
  id: string,
  send: () => Promise<void>,
  list: () => Promise<readonly { id: string }[]>,
): Promise<void> =>
  removeSurely(send, async () => (await list()).some((record) => record.id === id))

/** Whether the write may have been done: its answer was lost, or it conflicts with an earlier try. */
const leavesDoubt = (error: unknown): boolean =>
  isNetworkFailure(error) || (error instanceof ApiError && error.isConflict)

/**
 * Updates a record. After a lost answer or a conflict, the record is read again, and the update counts as
 * done if `holdsIt` is true.
 */
export async function sendSurely<Stored>(
  send: () => Promise<unknown>,
  readAgain: () => Promise<Stored | null>,
  holdsIt: (stored: Stored) => boolean,
): Promise<void> {
  try {
    await send()
  } catch (error) {
    if (!leavesDoubt(error)) throw error
    const look = withTimeout(readAgain(), LOOK_TIME, 'Still looking')
    const stored = await look.catch(() => undefined)
    if (!stored || !holdsIt(stored)) throw error
  }
}
