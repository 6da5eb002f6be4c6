import { isRecord } from './isRecord'

/** Ends work whose signed-in identity changed while it waited: never shown, reported or logged. */
export class RequestIdentityChangedError extends Error {
  override name = 'RequestIdentityChangedError'

  constructor() {
    super('Request cancelled because the authenticated identity changed')
  }
}

/** By name too, since errors also cross module and worker boundaries. */
export const isRequestIdentityChangedError = (error: unknown): boolean =>
  error instanceof RequestIdentityChangedError ||
  (isRecord(error) && error.name === 'RequestIdentityChangedError')

let owner = new AbortController()

/**
 * For everything that works for one person: requests, uploads, waits. It ends when they sign out or
 * another identity or authorization scope takes over, not when their session goes offline or back.
 */
export const getIdentitySignal = (): AbortSignal => owner.signal

const resets = new Map<string, () => void>()

/** For whatever holds one person's data on this page: it is emptied when that person goes. */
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
