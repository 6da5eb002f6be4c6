import { deviceValues } from '@/core/webStorage'

export const announcementAttemptKey = (scope: string): string =>
  `palvano.in-app-announcement.attempt.v2.${encodeURIComponent(scope)}`

/**
 * The id of a person's request for an announcement. It stays, also after a reload, until that is closed.
 */
export function takeAnnouncementAttempt(scope: string): string {
  const key = announcementAttemptKey(scope)
  const known = deviceValues.read(key)
  if (known) return known
  const attemptId = crypto.randomUUID()
  deviceValues.write(key, attemptId)
  return attemptId
}

export const endAnnouncementAttempt = (scope: string): void =>
  deviceValues.remove(announcementAttemptKey(scope))
