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

export class WebTokenRefreshHttpError extends Error {
  override name = 'WebTokenRefreshHttpError'

  constructor(readonly response: Response) {
    super(`Token refresh failed: HTTP ${response.status}`)
  }
}

/** A sign-in, refresh or recovery found that the session had moved on while it waited. */
export class AuthOperationCancelledError extends Error {
  override name = 'AuthOperationCancelledError'

  constructor() {
    super('Authentication operation was cancelled by a session transition')
  }
}

export class RefreshAttemptBudgetExhaustedError extends Error {
  override name = 'RefreshAttemptBudgetExhaustedError'

  constructor() {
    super('Refresh token automatic retry budget exhausted')
  }
}
