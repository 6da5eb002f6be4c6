import { ApiError, getErrorMessage } from './errors'
import { isRequestIdentityChangedError } from './identityChange'

const REPEAT_AFTER = 500

let show: (text: string) => void = () => undefined
let last = { text: '', at: 0 }

export function setErrorToaster(showText: (text: string) => void): void {
  show = showText
}

/**
 * No toast for an expired session, which has its own overlay, or for requests of somebody who has signed
 * out.
 */
const isSilent = (error: unknown): boolean =>
  isRequestIdentityChangedError(error) || (error instanceof ApiError && error.status === 401)

/**
 * Equal failures at the same time, such as those of a screen's requests, share one toast. `subject` names
 * the client or record for people who have left its page.
 */
export function showApiErrorToast(error: unknown, fallback?: string, subject?: string): void {
  if (isSilent(error)) return
  const message = getErrorMessage(error, fallback)
  const text = subject ? `${subject}: ${message}` : message
  const now = Date.now()
  if (text === last.text && now - last.at < REPEAT_AFTER) return
  last = { text, at: now }
  show(text)
}
