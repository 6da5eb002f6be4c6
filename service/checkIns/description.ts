/*
 * Builds the answer that both the client's and the trainer's routes send for a stored check-in.
 * Storage keys of photos, videos and feedback media become addresses, and isOverdue is worked out
 * for the given day, so a pending check-in due today isn't overdue yet.
 */
import type { Checkin } from '@/domain/checkin'

import type { ApiContext } from '../api/http'
import { fileUrl } from '../api/request'
import type { CheckInRow } from './checkIns'

export function describeCheckIn(context: ApiContext, row: CheckInRow, today: string): Checkin {
  // Fields are picked by name, which keeps the row's reminder and snooze times out of the answer.
  const { id, status, dueDate, submittedOnUtc, submittedLate, template, data, feedback } = row
  const readable = <T extends { url: string }>(files: T[]): T[] =>
    files.map((file) => ({ ...file, url: fileUrl(context, file.url) }))
  return {
    id,
    status,
    dueDate,
    submittedOnUtc,
    submittedLate,
    template,
    isOverdue: row.status === 'pending' && row.dueDate < today,
    data: data && { ...data, photos: readable(data.photos), videos: readable(data.videos) },
    feedback: feedback && {
      ...feedback,
      mediaUrls: feedback.mediaUrls.map((key) => fileUrl(context, key)),
    },
  }
}
