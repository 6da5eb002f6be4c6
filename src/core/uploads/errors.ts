/*
 * Defines how uploads fail, and sorts the failures into final refusals, those worth another try,
 * and cancellations.
 */
import { ApiError, isRefusalStatus } from '../errors'

export const UPLOAD_NETWORK_ERROR_MESSAGE = 'Сетевая ошибка при загрузке'

const CANCELLED = 'Загрузка отменена'
/**
 * Browsers word a lost connection differently, such as "Failed to fetch" or "Load failed", so the
 * message is searched regardless of case.
 */
const LOST_CONNECTION = /network|failed to fetch|load failed|timeout|timed out|connection|socket/i

/** The storage has answered an upload with this status. */
export class StorageError extends Error {
  constructor(readonly status: number) {
    super(`Ошибка загрузки файла (${status})`)
  }
}

/** Whether service or storage have refused a file for good. */
export const isFileRefused = (error: unknown): error is ApiError | StorageError =>
  (error instanceof ApiError || error instanceof StorageError) && isRefusalStatus(error.status)

/**
 * A `StorageError` is retried unless its status is a refusal. A cancellation matches none of the
 * conditions and isn't retried.
 */
export function isRetryableUploadError(error: unknown): boolean {
  if (!(error instanceof Error)) return false
  const { message } = error
  return (
    message === UPLOAD_NETWORK_ERROR_MESSAGE ||
    LOST_CONNECTION.test(message) ||
    (error instanceof StorageError && !isFileRefused(error))
  )
}

export function createUploadCancelledError(): Error {
  const error = new Error(CANCELLED)
  error.name = 'AbortError'
  return error
}
