export class IndexedDbLeaseUnavailableError extends Error {
  override name = 'IndexedDbLeaseUnavailableError'

  constructor(cause?: unknown) {
    super('IndexedDB lease storage is unavailable', { cause })
  }
}

export class IndexedDbLeaseTimeoutError extends Error {
  override name = 'IndexedDbLeaseTimeoutError'

  constructor(lease: string) {
    super(`Timed out waiting for IndexedDB lease: ${lease}`)
  }
}

export class IndexedDbLeaseLostError extends Error {
  override name = 'IndexedDbLeaseLostError'

  constructor(lease: string) {
    super(`IndexedDB lease ownership was lost: ${lease}`)
  }
}

/** The service's answer about the person contradicts itself or the session. */
export class InvalidBindingError extends Error {
  override name = 'InvalidBindingError'
}

/** The identity server has ended the session; it isn't merely unreachable. */
export class SessionEndedError extends Error {
  override name = 'SessionEndedError'
}

/** The tokens were renewed, but the answer was lost: the session goes on offline until the next sign-in. */
export class TokensUsedUpError extends Error {
  override name = 'TokensUsedUpError'
}

/** A script of the sign-in is missing. Safari and Firefox never ask for it again on the same page. */
export class MissingAdapterError extends Error {
  override name = 'MissingAdapterError'
}
