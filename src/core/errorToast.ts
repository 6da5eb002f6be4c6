import { ApiError, getErrorMessage } from './errors'
import { isRequestIdentityChangedError } from './identityChange'

const REPEAT_AFTER = 500

let show: (text: string) => void = () => undefined
let hide = show
let last = { text: '', at: 0 }
const shownTexts = new WeakMap<object, string>()

export function setErrorToaster(showText: (text: string) => void, hideText = hide): void {
  show = showText
  hide = hideText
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
  if (error instanceof Error) shownTexts.set(error, text)
  const now = Date.now()
  if (text === last.text && now - last.at < REPEAT_AFTER) return
  last = { text, at: now }
  show(text)
}

/** Hides the toast of a write that turns out to have succeeded although its answer was lost. */
export function takeBackErrorToast(error: unknown): void {
  const text = error instanceof Error && shownTexts.get(error)
  if (text) hide(text)
}
