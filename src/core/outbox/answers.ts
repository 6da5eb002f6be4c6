import { HTTPError } from 'ky'

import { ApiError, getErrorMessage, readApiProblem } from '../errors'
import { isRequestIdentityChangedError } from '../identityChange'
import { isRecord } from '../isRecord'

export interface Refusal {
  message: string
  /** The server has something newer. */
  isObsolete?: boolean
  /** It is refused for now: the day that it is about has not begun for the server. */
  isEarly?: boolean
}

/** What became of one send. */
export type OutboxSendResult =
  | { kind: 'created'; serverId: string }
  | { kind: 'already-exists' }
  /** Refused: sending it again unchanged would not help. */
  | ({ kind: 'client-error' } & Refusal)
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

/** By which codes the server explains an answer of that status, if that is what an error is. */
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
  const isRefusal = response.status >= 400 && response.status < 500
  if (isRefusal && !TRANSIENT_SYNC_STATUSES.includes(response.status)) {
    return toRefusal(error)
  }
  return { kind: 'transient', retryAfterMs: parseRetryAfter(response) }
}
