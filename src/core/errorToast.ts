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

/** An expired sign-in has an overlay of its own; work of an earlier identity concerns nobody. */
const isSilent = (error: unknown): boolean =>
  isRequestIdentityChangedError(error) || (error instanceof ApiError && error.status === 401)

/**
 * Failures that come together, as those of one screen's requests, show one toast. The subject is named
 * to people who have gone on to something else.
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

/** For what turns out to be done after all. */
export function takeBackErrorToast(error: unknown): void {
  const text = error instanceof Error && shownTexts.get(error)
  if (text) hide(text)
}
