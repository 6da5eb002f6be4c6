import type { CheckinData } from '@/domain/checkin'

import { idFor } from '../ids'
import { tellOfCheckIn } from '../notifications/events'
import type { Side } from '../notifications/titles'
import type { ClientRow } from '../people'
import { photos, recordMeasurements, recordWeight } from '../progress/progress'
import { checkIns, type CheckInRow } from './checkIns'

/** Adds a check-in's weight, measurements and photos to the client's progress. */
export function recordReport(clientId: string, date: string, data: CheckinData): void {
  if (data.weight !== null) recordWeight(clientId, date, data.weight)
  if (data.measurements.length > 0) recordMeasurements(clientId, date, data.measurements)
  for (const { poseId, url: storageKey } of data.photos) {
    const id = idFor('photo', clientId, date, poseId, storageKey)
    photos.put({ id, clientId, poseId, storageKey, photoDate: date })
  }
}

export interface Submission {
  by: Side
  data: CheckinData
  /** The date in the client's time zone. */
  date: string
  at?: string
}

export function submitCheckIn(
  client: ClientRow,
  checkIn: CheckInRow,
  { by, data, date, at = new Date().toISOString() }: Submission,
): void {
  checkIns.update(checkIn.id, {
    status: 'submitted',
    submittedOnUtc: at,
    submittedLate: date > checkIn.dueDate,
    data,
  })
  recordReport(client.id, date, data)
  tellOfCheckIn(client, by, checkIn, at)
}
