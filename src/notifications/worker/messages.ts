/** Messages between the push worker and the application's pages. */

/** From the worker: asks whether the page can show a push. Pages that can't don't answer. */
export const FOREGROUND_PUSH_PROBE = 'palvano:foreground-push-probe'
export const FOREGROUND_PUSH_READY = 'palvano:foreground-push-ready'

/** From the worker: a push. The page claims it and shows it after the worker's "commit". */
export const FOREGROUND_PUSH_MESSAGE = 'palvano:foreground-push'
export const FOREGROUND_PUSH_CLAIMED = 'palvano:foreground-push-claimed'
export const FOREGROUND_PUSH_COMMIT = 'palvano:foreground-push-commit'
export const FOREGROUND_PUSH_DELIVERED = 'palvano:foreground-push-delivered'
export const FOREGROUND_PUSH_REJECTED = 'palvano:foreground-push-rejected'

/** From the worker to all pages: the data that this push is about has changed. */
export const PUSH_ARRIVED = 'palvano:push-arrived'

/**
 * From the worker: a notification was clicked. The page navigates itself, so that unsaved input is guarded.
 */
export const OPEN_PATH = 'palvano:open-path'

/** From the page: a push that arrived by the event stream. */
export const STREAMED_PUSH = 'palvano:push'
