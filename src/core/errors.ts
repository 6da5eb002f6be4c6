import { HTTPError } from 'ky'

import { isRecord } from './isRecord'

export interface ValidationError {
  code: string
  description: string
}

/** An error that the application itself has found. Its message is shown to the user. */
export class ExplainedError extends Error {
  override name = 'ExplainedError'
}

/** There was no connection, so the request certainly didn't leave the device. */
export class NotSentError extends TypeError {
  override name = 'NotSentError'

  constructor() {
    super('Failed to fetch')
  }
}

/** The answer to a write was lost, and nothing could tell whether the write was done. */
export class UnknownOutcomeError extends ExplainedError {
  override name = 'UnknownOutcomeError'

  constructor(cause: unknown) {
    super('Ответ сервера потерялся. Возможно, всё уже сделано: проверьте, прежде чем повторить.')
    this.cause = cause
  }
}

/** The body with which the service explains a refusal. */
export interface ApiProblem {
  type?: string
  title?: string
  status?: number
  /** The message meant for the user. */
  detail?: string
  /** A dotted machine code such as "Demo.ReadOnly". */
  error_code?: string
  errors?: ValidationError[]
}

export class ApiError extends Error {
  override name = 'ApiError'

  constructor(
    readonly status: number,
    readonly problem: ApiProblem | null,
  ) {
    super(problem?.detail ?? `HTTP ${status}`)
  }

  get isValidation(): boolean {
    return this.status === 400
  }

  get isNotFound(): boolean {
    return this.status === 404
  }

  get isConflict(): boolean {
    return this.status === 409
  }

  get validationErrors(): readonly ValidationError[] {
    return (this.isValidation && this.problem?.errors) || []
  }
}

const isValidationError = (value: unknown): value is ValidationError =>
  isRecord(value) && typeof value.code === 'string' && typeof value.description === 'string'

/** Ignores fields of a wrong type: the body may come from a proxy instead of the service. */
export function readApiProblem(body: unknown): ApiProblem | null {
  if (!isRecord(body)) return null
  const problem: ApiProblem = {}
  for (const key of ['type', 'title', 'detail', 'error_code'] as const) {
    const text = body[key]
    if (typeof text === 'string') problem[key] = text
  }
  if (typeof body.status === 'number') problem.status = body.status
  if (Array.isArray(body.errors)) problem.errors = body.errors.filter(isValidationError)
  return problem
}

const OUTAGE_STATUSES = [502, 503, 504]

/** Status codes that a gateway sends while the service behind it is down. */
export const isOutageStatus = (status: number): boolean => OUTAGE_STATUSES.includes(status)

/** Client errors after which the same request may succeed later. */
const PASSING_STATUSES = [401, 408, 425, 429]

/** Whether sending the same request again would not help. */
export const isRefusalStatus = (status: number): boolean =>
  status >= 400 && status < 500 && !PASSING_STATUSES.includes(status)

const NETWORK_FAILURE =
  /failed to fetch|load failed|network|connection reset|server.*(closed|unavailable)|timed?\s*out/is

const CONNECTION_FAILURE =
  /failed to fetch|load failed|network request failed|networkerror|internet connection appears to be offline|connection.*(lost|closed|reset)|fetch.*failed/is

const hasName = (error: unknown, name: string): boolean => isRecord(error) && error.name === name

export function isNetworkFailure(error: unknown): boolean {
  if (error instanceof UnknownOutcomeError) return isNetworkFailure(error.cause)
  if (hasName(error, 'TimeoutError') || error instanceof TypeError) return true
  if (error instanceof ApiError) return isOutageStatus(error.status)
  if (error instanceof HTTPError) return isOutageStatus(error.response.status)
  if (hasName(error, 'AbortError')) return false
  return NETWORK_FAILURE.test(error instanceof Error ? error.message : String(error))
}

const HTTP_STATUS_MESSAGES: Readonly<Record<number, string>> = {
  400: 'Некорректные данные',
  401: 'Сессия истекла',
  403: 'Недостаточно прав',
  404: 'Не найдено',
  409: 'Конфликт данных',
  422: 'Ошибка обработки',
  429: 'Слишком много запросов. Попробуйте позже',
  500: 'Ошибка сервера',
  502: 'Сервер недоступен',
  503: 'Сервис временно недоступен',
  504: 'Сервер не успел ответить. Повторите попытку',
}

const DEMO_READ_ONLY =
  'Демо-клиент доступен только для просмотра. Создайте реального клиента, чтобы делать изменения.'
const NO_ANSWER = 'Сервер не ответил. Проверьте соединение и повторите.'
const NO_CONNECTION = 'Не удалось подключиться к серверу. Проверьте соединение и повторите.'
const UNEXPECTED = 'Произошла непредвиденная ошибка'

function getApiErrorMessage({ status, problem, validationErrors }: ApiError, fallback?: string) {
  if (problem?.error_code === 'Demo.ReadOnly') return DEMO_READ_ONLY
  if (validationErrors.length > 0) {
    return [...new Set(validationErrors.map(({ description }) => description))].join('. ')
  }
  return (
    problem?.detail ||
    problem?.title ||
    fallback ||
    HTTP_STATUS_MESSAGES[status] ||
    `Ошибка (${status})`
  )
}

/** Prefers the service's text for the user, then the fallback, then a general text. */
export function getErrorMessage(error: unknown, fallback?: string): string {
  if (error instanceof ApiError) return getApiErrorMessage(error, fallback)
  if (error instanceof ExplainedError) return error.message
  if (hasName(error, 'TimeoutError')) return NO_ANSWER
  if (error instanceof TypeError && CONNECTION_FAILURE.test(error.message)) return NO_CONNECTION
  return fallback || UNEXPECTED
}
