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

/** The session is over, not merely out of reach. */
export class SessionEndedError extends Error {
  override name = 'SessionEndedError'
}
