import { getIdentitySignal } from './identityChange'

/** Runs calls one after the other, so that the last write wins. */
export function inTurn<Variables extends unknown[], Result>(
  work: (...variables: Variables) => Promise<Result>,
): (...variables: Variables) => Promise<Result> {
  let last: Promise<unknown> = Promise.resolve()

  return (...variables) => {
    const identity = getIdentitySignal()
    const result = last.then(() => {
      identity.throwIfAborted()
      return work(...variables)
    })
    last = result.catch(() => undefined) // the caller gets the error
    return result
  }
}
