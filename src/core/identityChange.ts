import { isRecord } from './isRecord'

/** Thrown when the signed-in person has changed during the work. Never shown, reported or logged. */
export class RequestIdentityChangedError extends Error {
  override name = 'RequestIdentityChangedError'

  constructor() {
    super('Request cancelled because the authenticated identity changed')
  }
}

/** Also compares names: errors from workers aren't instances of this class. */
export const isRequestIdentityChangedError = (error: unknown): boolean =>
  error instanceof RequestIdentityChangedError ||
  (isRecord(error) && error.name === 'RequestIdentityChangedError')

let owner = new AbortController()

/**
 * Pass this signal to all work for the signed-in person. It aborts on a sign-out and when another identity
 * or authorization scope takes over, but not when the session goes offline.
 */
export const getIdentitySignal = (): AbortSignal => owner.signal

const resets = new Map<string, () => void>()

/** `reset` must remove the person's data from memory. It runs when the person signs out. */
export function registerIdentityBoundStore(name: string, reset: () => void): void {
  resets.set(name, reset)
}

export function endIdentity(): void {
  const ended = owner
  owner = new AbortController()
  ended.abort(new RequestIdentityChangedError())
  for (const [name, reset] of resets) {
    try {
      reset()
    } catch (error) {
      console.warn(`[auth] identity-bound store "${name}" reset failed:`, error)
    }
  }
}
