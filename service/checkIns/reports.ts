/*
 * Stores a submitted check-in and carries its figures over to the client's progress. submitCheckIn
 * either records them at once, when the caller gives the time of sending, or leaves them in
 * waitingReports, which copyReports empties on a timer once they are old enough. The waiting rows
 * are in a table of their own, apart from the check-ins.
 */
import type { CheckinData } from '@/domain/checkin'

import { idFor } from '../ids'
import { tellOfCheckIn } from '../notifications/events'
import type { Side } from '../notifications/titles'
import type { ClientRow } from '../people'
import { photos, recordMeasurements, recordWeight } from '../progress/progress'
import { table, type Row, type Store } from '../store'
import { checkIns, type CheckInRow } from './checkIns'

/** Adds a check-in's weight, measurements and photos to the client's progress. */
export function recordReport(clientId: string, date: string, data: CheckinData): void {
  if (data.weight !== null) recordWeight(clientId, date, data.weight)
  if (data.measurements.length > 0) recordMeasurements(clientId, date, data.measurements)
  for (const { poseId, url: storageKey } of data.photos) {
    // The id is derived from the client, day, pose and file, so recording the same photo again for
    // that day doesn't give it a new id.
    const id = idFor('photo', clientId, date, poseId, storageKey)
    photos.put({ id, clientId, poseId, storageKey, photoDate: date })
  }
}

/** Milliseconds until the client's progress has what was sent. */
const COPIED_AFTER = 3000

interface Report extends Row {
  /** The check-in's id. */
  id: string
  clientId: string
  date: string
  data: CheckinData
  /**
   * Milliseconds since the epoch, to compare with Date.now().
   */
  sentAt: number
}

/** Sent check-ins that wait to be added to the clients' progress. */
const waitingReports = table<Report>('waitingReports')

export function copyReports(store: Store): void {
  // Evaluated anew on each call: once to skip needless transactions, then again inside the
  // transaction.
  const listDue = () => waitingReports.filter(({ sentAt }) => Date.now() - sentAt >= COPIED_AFTER)

  async function copyDue(): Promise<void> {
    if (listDue().length === 0) return
    await store.transaction(async () => {
      for (const { id, clientId, date, data } of listDue()) {
        // If the check-in is gone by now, its figures are dropped, but the waiting row is still
        // removed.
        if (checkIns.get(id)) recordReport(clientId, date, data)
        waitingReports.remove(id)
      }
      return true
    })
  }

  const timer = setInterval(() => {
    copyDue().catch((error: unknown) => console.error('Sent check-ins', error))
  }, 500)
  timer.unref()
}

export interface Submission {
  by: Side
  data: CheckinData
  /** The date in the client's time zone. */
  date: string
  /** Left out for now. */
  at?: string
}

/**
 * Callers must check that the check-in is still pending, since the status isn't looked at here.
 */
export function submitCheckIn(
  client: ClientRow,
  checkIn: CheckInRow,
  { by, data, date, at }: Submission,
): void {
  // ISO dates compare as text, so a check-in sent on its due date isn't late, and one sent the day
  // after is.
  const submittedOnUtc = at ?? new Date().toISOString()
  checkIns.update(checkIn.id, {
    status: 'submitted',
    submittedOnUtc,
    submittedLate: date > checkIn.dueDate,
    data,
  })
  // A given time means a past submission, whose figures belong in the progress immediately.
  if (at) recordReport(client.id, date, data)
  else waitingReports.put({ id: checkIn.id, clientId: client.id, date, data, sentAt: Date.now() })
  tellOfCheckIn(client, by, checkIn, submittedOnUtc)
}
