/** The service's page limit for notifications. */
export const MOST_NEWS = 100

/**
 * The timestamp for marking all shown notifications as read: just after the newest one, by the service's
 * clock. Null if none are shown.
 */
export function findReadMark(shown: readonly { createdOnUtc: string }[]): string | null {
  const newest = Math.max(...shown.map(({ createdOnUtc }) => Date.parse(createdOnUtc)))
  return Number.isFinite(newest) ? new Date(newest + 1).toISOString() : null
}
