/** The service gives no more of them at once. */
export const MOST_NEWS = 100

/**
 * The instant up to which all that is shown has been read: just after the newest of it, by the
 * service's own clock. Null when nothing is shown.
 */
export function findReadMark(shown: readonly { createdOnUtc: string }[]): string | null {
  const newest = Math.max(...shown.map(({ createdOnUtc }) => Date.parse(createdOnUtc)))
  return Number.isFinite(newest) ? new Date(newest + 1).toISOString() : null
}
