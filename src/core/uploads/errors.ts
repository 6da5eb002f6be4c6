export const UPLOAD_NETWORK_ERROR_MESSAGE = 'Сетевая ошибка при загрузке'

const CANCELLED = 'Загрузка отменена'
const LOST_CONNECTION = /network|failed to fetch|load failed|timeout|timed out|connection|socket/i
const PASSING_REFUSAL = /Ошибка загрузки файла \((408|425|429|5\d\d)\)/

export function isRetryableUploadError(error: unknown): boolean {
  if (!(error instanceof Error)) return false
  const { message } = error
  return (
    message === UPLOAD_NETWORK_ERROR_MESSAGE ||
    LOST_CONNECTION.test(message) ||
    PASSING_REFUSAL.test(message)
  )
}

export function createUploadCancelledError(): Error {
  const error = new Error(CANCELLED)
  error.name = 'AbortError'
  return error
}
