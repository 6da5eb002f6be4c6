import { getRetryDelay } from './connectivity'
import {
  ApiError,
  ExplainedError,
  isNetworkFailure,
  NotSentError,
  UnknownOutcomeError,
} from './errors'
import { isRequestIdentityChangedError } from './identityChange'
import { wait, withTimeout } from './timeout'

/**
 * Milliseconds for finding out, after a lost answer, whether the write was done. Enough for a list and then
 * a record of it on a slow line.
 */
export const LOOK_TIME = 8000

const isLost = (error: unknown): boolean =>
  isNetworkFailure(error) && !(error instanceof NotSentError)

/** Whether the write may have been done: its answer was lost, or it conflicts with an earlier try. */
const leavesDoubt = (error: unknown): boolean =>
  isLost(error) || (error instanceof ApiError && error.isConflict)

const mayPass = (error: unknown): boolean =>
  isNetworkFailure(error) || (error instanceof ApiError && error.status >= 500)

/** Asks again, after ever longer pauses, until the service has accepted or refused the request. */
export async function askPatiently<Answer>(
  ask: () => Promise<Answer>,
  signal: AbortSignal,
  failures = 1,
): Promise<Answer> {
  try {
    return await ask()
  } catch (error) {
    if (!mayPass(error)) throw error
    await wait(getRetryDelay(failures), signal)
    return askPatiently(ask, signal, failures + 1)
  }
}

/** Asks what became of a write that failed with `failure`. */
async function findOut<Answer>(failure: unknown, ask: () => Promise<Answer>): Promise<Answer> {
  const ending = new AbortController()
  try {
    return await withTimeout(askPatiently(ask, ending.signal), LOOK_TIME, 'Still looking')
  } catch (error) {
    if (error instanceof ExplainedError || isRequestIdentityChangedError(error)) throw error
    throw isLost(failure) ? new UnknownOutcomeError(failure) : failure
  } finally {
    ending.abort()
  }
}

/**
 * Rejects only if the write wasn't done, or with `UnknownOutcomeError` if nobody can tell. Resolves to
 * undefined if it was done but its answer was lost.
 */
export async function sendSurely<Answer>(
  send: () => Promise<Answer>,
  wasDone: () => Promise<boolean>,
): Promise<Answer | undefined> {
  try {
    return await send()
  } catch (error) {
    if (!leavesDoubt(error) || !(await findOut(error, wasDone))) throw error
    return undefined
  }
}

/** The ways to send a write whose outcome isn't read again, by what is done after a lost answer. */
export const SENDINGS = {
  /** For writes whose repetition changes nothing, not even what others have written meanwhile. */
  async sendAgain<Answer>(send: () => Promise<Answer>): Promise<Answer> {
    try {
      return await send()
    } catch (error) {
      if (!isLost(error)) throw error
      return findOut(error, send)
    }
  },

  /** For writes whose outcome can't be seen and whose repetition would be noticed. */
  async staysUnknown<Answer>(send: () => Promise<Answer>): Promise<Answer> {
    try {
      return await send()
    } catch (error) {
      throw isLost(error) ? new UnknownOutcomeError(error) : error
    }
  },

  /** For writes that find out by themselves what became of their requests. */
  looksItself: <Answer>(send: () => Promise<Answer>): Promise<Answer> => send(),

  /** For writes that only store on this device. */
  neverSent: <Answer>(store: () => Promise<Answer>): Promise<Answer> => store(),
}

/** Whether a record was deleted from a list. */
export const isGone = <Id>(id: Id, records: readonly { id: Id }[]): boolean =>
  records.every((record) => record.id !== id)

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
  const lost = new Map<string, { before: Before; error: unknown }>()

  return async (input) => {
    const key = toKey(input)
    const doubt = lost.get(key)
    let answer = doubt && (await findOut(doubt.error, () => find(input, doubt.before)))
    if (answer === undefined) {
      const before = await remember(input)
      try {
        answer = await send(input, before)
      } catch (error) {
        if (!isLost(error)) throw error
        lost.set(key, { before, error })
        answer = await findOut(error, () => find(input, before))
        if (answer === undefined) throw error
      }
    }
    lost.delete(key)
    return answer
  }
}
