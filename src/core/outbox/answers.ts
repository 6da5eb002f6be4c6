import { HTTPError } from 'ky'

import { ApiError, getErrorMessage, readApiProblem } from '../errors'
import { isRequestIdentityChangedError } from '../identityChange'
import { isRecord } from '../isRecord'

/** What became of one send. */
export type OutboxSendResult =
  | { kind: 'created'; serverId: string }
  | { kind: 'already-exists' }
  /** Refused: sending it again unchanged would not help. */
  | { kind: 'client-error'; message: string; isObsolete?: boolean }
  /** Not sent, since the session has moved on. */
  | { kind: 'deferred' }
  | { kind: 'transient'; retryAfterMs?: number }

/** Client errors that pass: an old token, a slow or a busy server. */
const TRANSIENT_SYNC_STATUSES = [401, 408, 425, 429]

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

/** Why the server keeps what it has, if that is what an error tells. */
export const readConflictCodes = (error: unknown): string[] =>
  error instanceof HTTPError && error.response.status === 409 ? extractErrorCodes(error.data) : []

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

export const toRefusal = (error: unknown, isObsolete?: boolean): OutboxSendResult => ({
  kind: 'client-error',
  message: syncErrorMessage(error),
  isObsolete,
})

export function readFailure(error: unknown): OutboxSendResult {
  if (isRequestIdentityChangedError(error)) return { kind: 'deferred' }
  if (!(error instanceof HTTPError)) return { kind: 'transient' }
  const { response } = error
  const isRefusal = response.status >= 400 && response.status < 500
  if (isRefusal && !TRANSIENT_SYNC_STATUSES.includes(response.status)) {
    return toRefusal(error, response.status === 404)
  }
  return { kind: 'transient', retryAfterMs: parseRetryAfter(response) }
}
