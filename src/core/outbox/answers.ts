import { HTTPError } from 'ky'

import {
  ApiError,
  getErrorMessage,
  isOutageStatus,
  isRefusalStatus,
  readApiProblem,
} from '../errors'
import { isRequestIdentityChangedError } from '../identityChange'
import { isRecord } from '../isRecord'

export interface Refusal {
  message: string
  /** The service has a newer value already. */
  isObsolete?: boolean
  /** The result's date hasn't begun anywhere on earth yet, so it will be accepted later. */
  isEarly?: boolean
}

export type OutboxSendResult =
  | { kind: 'created'; serverId: string }
  | { kind: 'already-exists' }
  /** Refused: sending it again unchanged would not help. */
  | ({ kind: 'client-error' } & Refusal)
  /** The write wasn't sent, since the session has changed. */
  | { kind: 'deferred' }
  /** No answer, or one that says nothing about the write. */
  | { kind: 'transient'; retryAfterMs?: number }
  /** The service has failed, maybe only at this write. */
  | { kind: 'server-error'; retryAfterMs?: number }

function extractErrorCodes(problem: unknown): string[] {
  if (!isRecord(problem)) return []
  const errors: unknown[] = Array.isArray(problem.errors) ? problem.errors : []
  const codes = [
    problem.error_code,
    problem.errorCode,
    problem.code,
    ...errors.filter(isRecord).map((error) => error.code ?? error.Code),
  ]
  return [...new Set(codes.filter((code) => typeof code === 'string'))]
}

/** The service's error codes if the error is an answer with this status, else none. */
export const readRefusalCodes = (error: unknown, status: 400 | 409): string[] =>
  error instanceof HTTPError && error.response.status === status
    ? extractErrorCodes(error.data)
    : []

export function parseRetryAfter({ headers }: Response, now = Date.now()): number | undefined {
  const value = headers.get('Retry-After')?.trim()
  if (!value) return undefined
  if (/^\d+$/.test(value)) {
    const delay = Number(value) * 1000
    return Number.isSafeInteger(delay) ? delay : undefined
  }
  const delay = Date.parse(value) - now
  return Number.isNaN(delay) ? undefined : Math.max(0, delay)
}

function syncErrorMessage(error: unknown): string {
  if (error instanceof HTTPError) {
    return getErrorMessage(new ApiError(error.response.status, readApiProblem(error.data)))
  }
  return error instanceof Error ? error.message : 'Ошибка синхронизации'
}

export const toRefusal = (error: unknown, known: Partial<Refusal> = {}): OutboxSendResult => ({
  kind: 'client-error',
  message: syncErrorMessage(error),
  ...known,
})

export function readFailure(error: unknown): OutboxSendResult {
  if (isRequestIdentityChangedError(error)) return { kind: 'deferred' }
  if (!(error instanceof HTTPError)) return { kind: 'transient' }
  const { response } = error
  const { status } = response
  if (isRefusalStatus(status)) return toRefusal(error)
  const hasFailed = status >= 500 && !isOutageStatus(status)
  return {
    kind: hasFailed ? 'server-error' : 'transient',
    retryAfterMs: parseRetryAfter(response),
  }
}
