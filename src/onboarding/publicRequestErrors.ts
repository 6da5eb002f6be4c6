import { ApiError, isNetworkFailure } from '@/core/errors'

interface Outcome {
  status: number | null
  outcomeUnknown: boolean
  errorCode?: string
}

/**
 * How a request of somebody who is not signed in failed. The failure itself stays behind: it carries
 * the code of their link, and what they entered.
 */
export class PublicCapabilityRequestError extends Error {
  override name = 'PublicCapabilityRequestError'
  /** Null without an answer. */
  readonly status: number | null
  /** The service may have done the work all the same. */
  readonly outcomeUnknown: boolean
  readonly errorCode?: string

  constructor({ status, outcomeUnknown, errorCode }: Outcome) {
    super(outcomeUnknown ? 'Public request outcome is unknown' : 'Public request was rejected')
    this.status = status
    this.outcomeUnknown = outcomeUnknown
    this.errorCode = errorCode
  }
}

export function statusOfPublicError(error: unknown): number | null {
  const hasStatus = error instanceof PublicCapabilityRequestError || error instanceof ApiError
  return hasStatus ? error.status : null
}

/** An answer that can't be read tells as little as none. */
export function isPublicOutcomeUnknown(error: unknown): boolean {
  if (error instanceof PublicCapabilityRequestError) return error.outcomeUnknown
  if (error instanceof ApiError) return error.status === 408 || isNetworkFailure(error)
  return error instanceof SyntaxError || isNetworkFailure(error)
}

/** The link is wrong, or it is gone. */
export const isPublicLinkRejected = (error: unknown): boolean =>
  [400, 404, 410].includes(statusOfPublicError(error) ?? 0)

export function toPublicRequestError(error: unknown): Error {
  if (error instanceof DOMException && error.name === 'AbortError') {
    return new DOMException('The operation was aborted.', 'AbortError')
  }
  return new PublicCapabilityRequestError({
    status: statusOfPublicError(error),
    outcomeUnknown: isPublicOutcomeUnknown(error),
    errorCode: error instanceof ApiError ? error.problem?.error_code : undefined,
  })
}
