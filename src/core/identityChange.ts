import { getActivePinia, type Pinia } from 'pinia'

/** Ends work whose signed-in identity changed while it waited: never shown, reported or logged. */
export class RequestIdentityChangedError extends Error {
  override name = 'RequestIdentityChangedError'

  constructor() {
    super('Request cancelled because the authenticated identity changed')
  }
}

/** By name too, since errors also cross module and worker boundaries. */
export function isRequestIdentityChangedError(error: unknown): boolean {
  if (error instanceof RequestIdentityChangedError) return true
  return (
    typeof error === 'object' &&
    error !== null &&
    'name' in error &&
    error.name === 'RequestIdentityChangedError'
  )
}

let owner = new AbortController()

/**
 * For everything that works for one person: requests, uploads, waits. It ends when they sign out or
 * another identity or authorization scope takes over, not when their session goes offline or back.
 */
export const getIdentitySignal = (): AbortSignal => owner.signal

export function endIdentity(): void {
  const ended = owner
  owner = new AbortController()
  ended.abort(new RequestIdentityChangedError())
}

const resetsByContainer = new WeakMap<Pinia, Map<string, () => void>>()

/** Stores that hold one identity's state register here when they are created. */
export function registerIdentityBoundStore(name: string, reset: () => void): void {
  const container = getActivePinia()
  if (!container) throw new Error(`Store "${name}": no store container is active`)
  const resets = resetsByContainer.get(container) ?? new Map<string, () => void>()
  resetsByContainer.set(container, resets.set(name, reset))
}

export function resetIdentityBoundStores(): void {
  const container = getActivePinia()
  if (!container) return
  for (const [name, reset] of resetsByContainer.get(container) ?? []) {
    try {
      reset()
    } catch (error) {
      console.warn(`[auth] identity-bound store "${name}" reset failed:`, error)
    }
  }
}
