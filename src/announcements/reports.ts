/*
 * Talks to the server about in-app announcements. A claim is posted directly and its answer read
 * at once, whereas reports of opening and end are queued in the outbox under the owner's identity
 * and scope. The attempt id of the claimed announcement goes into each report, and
 * `hasWaitingReports` finds queued ones by their common path prefix.
 */
import { apiClient, readJson } from '@/core/http'
import { enqueueOutboxOp, getOpsForScope } from '@/core/outbox'
import { pathTo } from '@/core/path'
import type { AnnouncementCompletionKind, InAppAnnouncement } from '@/domain/announcement'

/** The person who gets an announcement, and for whom its reports are sent. */
export interface AnnouncementOwner {
  identityId: string
  authorizationScopeId: string
}

const PATH = 'in-app-announcements'

/** Resolves to undefined when there is no announcement. */
export const claimAnnouncement = (attemptId: string): Promise<InAppAnnouncement | undefined> =>
  readJson(
    apiClient.post(`${PATH}/claim`, { searchParams: { platform: 'android' }, json: { attemptId } }),
  )

/** Sends a report through the outbox, so that an outage can't lose it. */
async function report(
  event: 'opened' | 'complete',
  { identityId, authorizationScopeId }: AnnouncementOwner,
  { id, attemptId }: InAppAnnouncement,
  details: object = {},
): Promise<void> {
  // The dedupe key joins event, person, announcement and attempt. Opening and end of one
  // announcement therefore have different keys, while a repeated report of the same event has the
  // same one.
  await enqueueOutboxOp({
    identityId,
    authorizationScopeId,
    method: 'POST',
    path: pathTo`${PATH}/${id}/${event}`,
    body: { attemptId, ...details },
    dedupeKey: `announcement-${event}:${identityId}:${id}:${attemptId}`,
    capturedAt: new Date().toISOString(),
    visibility: 'silent',
  })
}

export const reportAnnouncementOpened = (
  owner: AnnouncementOwner,
  announcement: InAppAnnouncement,
): Promise<void> => report('opened', owner, announcement)

export const reportAnnouncementComplete = (
  owner: AnnouncementOwner,
  announcement: InAppAnnouncement,
  completionKind: AnnouncementCompletionKind,
): Promise<void> => report('complete', owner, announcement, { completionKind })

export async function hasWaitingReports({
  authorizationScopeId,
}: AnnouncementOwner): Promise<boolean> {
  const ops = await getOpsForScope(authorizationScopeId)
  // An operation marked as failed doesn't count as waiting, so it can't hold up later claims.
  return ops.some(({ path, status }) => path.startsWith(PATH) && status !== 'failed')
}
