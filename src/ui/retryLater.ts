const FIRST_PAUSE = 1000
const LONGEST_PAUSE = 60_000

/**
 * The `onError` handler of async components inside a page: loads the file again later. An unhandled
 * failure would replace the whole page, with everything typed there.
 */
export function retryLater(
  _error: Error,
  retry: () => void,
  _fail: () => void,
  attempts: number,
): void {
  setTimeout(retry, Math.min(FIRST_PAUSE * 2 ** (attempts - 1), LONGEST_PAUSE))
}
