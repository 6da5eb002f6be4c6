/*
 * Offers a person one announcement at a time and records what became of it. The caller claims the
 * next one with an attempt id of its own, then reports that it was opened and completed. Both
 * reports go into one receipt per account and announcement. Once that is settled, it no longer
 * changes and the announcement isn't offered again.
 */
import * as z from 'zod'

import { COMPLETION_KINDS, type InAppAnnouncement } from '@/domain/announcement'

import { createRoutes, found, readBody, readQuery, type ApiContext } from '../api/http'
import { signedInAccount } from '../api/people'
import { fileUrl } from '../api/request'
import { announcementReceipts, announcements, type AnnouncementReceipt } from './announcements'

const platform = z.strictObject({ platform: z.enum(['android', 'ios', 'web']) })
const attempt = z.strictObject({ attemptId: z.uuid() })
const completion = attempt.extend({ completionKind: z.enum(COMPLETION_KINDS) })

/**
 * The account comes from the sign-in, so nobody can write to another person's receipt by choosing
 * an id.
 */
const receiptId = (context: ApiContext, announcementId: string): string =>
  `${signedInAccount(context).id}/${announcementId}`

/** Whether the person has finished the announcement. Interrupted ones are shown again. */
function isSettled(receipt: AnnouncementReceipt | undefined): boolean {
  // An announcement that was opened but never completed isn't settled either.
  return Boolean(receipt?.completionKind) && receipt?.completionKind !== 'interrupted'
}

function saveReceipt(
  context: ApiContext,
  attemptId: string,
  changes: Partial<Omit<AnnouncementReceipt, 'id'>>,
): Response {
  const announcementId = context.req.param('id') ?? ''
  // Called for its check alone, so that no receipts are stored for unknown announcements.
  found(
    announcements.find(({ id }) => id === announcementId),
    'Объявление',
  )
  const id = receiptId(context, announcementId)
  const former = announcementReceipts.get(id)
  // A late or repeated report changes nothing but still gets the 204, so the sender needn't treat
  // it as an error.
  if (!isSettled(former)) {
    const empty = { openedOnUtc: null, completionKind: null }
    // Later spreads win. After opening with attempt A and completing with B, the receipt keeps the
    // opening time from A and has B as its attempt, since only completing passes `attemptId` among
    // the changes.
    announcementReceipts.put({ id, attemptId, ...(former ?? empty), ...changes })
  }
  return context.body(null, 204)
}

export const routes = createRoutes()

routes.post('/in-app-announcements/claim', async (context) => {
  // Only checks the query; the platform has no influence on the choice.
  readQuery(context, platform)
  const { attemptId } = await readBody(context, attempt)
  // Claiming stores nothing, so the same announcement comes again until a receipt settles it.
  const next = announcements.find(
    ({ id, audience }) =>
      audience.includes(signedInAccount(context).id) &&
      !isSettled(announcementReceipts.get(receiptId(context, id))),
  )
  if (!next) return context.body(null, 204)
  // An announcement without an action is answered with an explicit null.
  const { id, title, body, images, action = null } = next
  const answer: InAppAnnouncement = {
    id,
    attemptId,
    title,
    body,
    images: images.map(({ key, altText }, sortOrder) => ({
      url: fileUrl(context, key),
      altText,
      isDecorative: altText === '',
      sortOrder,
    })),
    action,
  }
  return context.json(answer)
})

routes.post('/in-app-announcements/:id/opened', async (context) => {
  const { attemptId } = await readBody(context, attempt)
  return saveReceipt(context, attemptId, { openedOnUtc: new Date().toISOString() })
})

routes.post('/in-app-announcements/:id/complete', async (context) => {
  const { attemptId, completionKind } = await readBody(context, completion)
  return saveReceipt(context, attemptId, { attemptId, completionKind })
})
