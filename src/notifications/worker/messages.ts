/** What the push worker and the application's pages say to each other. */

/** Worker: can this page take something? Only a page that can answers, by "ready". */
export const FOREGROUND_PUSH_PROBE = 'palvano:foreground-push-probe'
export const FOREGROUND_PUSH_READY = 'palvano:foreground-push-ready'

/** Worker: a push. The page claims it, and shows it once the worker has committed it to the page. */
export const FOREGROUND_PUSH_MESSAGE = 'palvano:foreground-push'
export const FOREGROUND_PUSH_CLAIMED = 'palvano:foreground-push-claimed'
export const FOREGROUND_PUSH_COMMIT = 'palvano:foreground-push-commit'
export const FOREGROUND_PUSH_DELIVERED = 'palvano:foreground-push-delivered'
export const FOREGROUND_PUSH_REJECTED = 'palvano:foreground-push-rejected'

/** Worker, to every page: what this push tells of has changed. */
export const PUSH_ARRIVED = 'palvano:push-arrived'

/** Worker: a notification was tapped; the page goes there by itself, so that nothing in it is lost. */
export const OPEN_PATH = 'palvano:open-path'

/** Page: a push came in by its stream. */
export const STREAMED_PUSH = 'palvano:push'
