const FIRST_PAUSE = 1000
const LONGEST_PAUSE = 60_000

/**
 * For parts of a page that are fetched on their own, as their `onError`: a file that was lost comes
 * later. A failure would take away the page around it, with all that was typed there.
 */
export function retryLater(
  _error: Error,
  retry: () => void,
  _fail: () => void,
  attempts: number,
): void {
  setTimeout(retry, Math.min(FIRST_PAUSE * 2 ** (attempts - 1), LONGEST_PAUSE))
}
