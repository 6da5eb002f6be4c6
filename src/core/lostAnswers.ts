import { ApiError, isNetworkFailure } from './errors'
import { withTimeout } from './timeout'

/** Whoever has waited for an answer in vain waits no longer than this for another one. */
export const LOOK_TIME = 5000

interface Creation<Input, Before, Answer> {
  /** The same for two tries of the same thing. */
  toKey: (input: Input) => string
  /** What there is before a try, to tell it from what that makes. */
  remember: (input: Input) => Before | Promise<Before>
  send: (input: Input, before: Before) => Promise<Answer>
  find: (input: Input, before: Before) => Promise<Answer | undefined>
}

/**
 * Creates what may be created once only. When an answer is lost, the work may have been done all the
 * same, or may still be done: it is looked for at once, and again before the next try is sent.
 */
export function createOnce<Input, Before, Answer>({
  toKey,
  remember,
  send,
  find,
}: Creation<Input, Before, Answer>): (input: Input) => Promise<Answer> {
  /** By the keys of those of which nobody knows what became. */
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
 * Fails only when what is to go may still be there: when an answer is lost, it is looked for, and what
 * somebody else has deleted is gone as well.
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

/** The same for a record of a list. */
export const deleteSurely = (
  id: string,
  send: () => Promise<void>,
  list: () => Promise<readonly { id: string }[]>,
): Promise<void> =>
  removeSurely(send, async () => (await list()).some((record) => record.id === id))

/** The work may have been done and its answer lost, now or at an earlier try that closed the record. */
const leavesDoubt = (error: unknown): boolean =>
  isNetworkFailure(error) || (error instanceof ApiError && error.isConflict)

/** Fails only when the record, read again, doesn't hold what was sent. */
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
