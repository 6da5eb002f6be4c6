import { getIdentitySignal } from './identityChange'

/** Lets one call begin when the one before it has ended, for writes of which the last must win. */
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
    last = result.catch(() => undefined) // its caller hears of it
    return result
  }
}
