import { ApiError, isNetworkFailure } from '@/core/errors'

interface Outcome {
  status: number | null
  outcomeUnknown: boolean
  errorCode?: string
}

/**
 * The failure of a public request, without the original error: that contains the link's secret code and the
 * entered data.
 */
export class PublicCapabilityRequestError extends Error {
  override name = 'PublicCapabilityRequestError'
  /** The HTTP status; null without an answer. */
  readonly status: number | null
  /** The service may have executed the request although its answer was lost. */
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

/** True after lost and unreadable answers: the request may have been executed. */
export function isPublicOutcomeUnknown(error: unknown): boolean {
  if (error instanceof PublicCapabilityRequestError) return error.outcomeUnknown
  if (error instanceof ApiError) return error.status === 408 || isNetworkFailure(error)
  return error instanceof SyntaxError || isNetworkFailure(error)
}

/** The link is invalid or expired. */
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
