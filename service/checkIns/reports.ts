import { randomUUID } from 'node:crypto'

import type { CheckinData } from '@/domain/checkin'

import { photos, recordMeasurements, recordWeight } from '../progress/progress'
import { checkIns, type CheckInRow } from './checkIns'

/** What a check-in says becomes part of the client's progress. */
export function submitCheckIn(checkIn: CheckInRow, data: CheckinData, today: string): void {
  const { id, clientId, dueDate } = checkIn
  checkIns.update(id, {
    status: 'submitted',
    submittedOnUtc: new Date().toISOString(),
    submittedLate: today > dueDate,
    data,
  })
  if (data.weight !== null) recordWeight(clientId, today, data.weight)
  if (data.measurements.length > 0) recordMeasurements(clientId, today, data.measurements)
  for (const { poseId, url } of data.photos) {
    photos.put({ id: randomUUID(), clientId, poseId, storageKey: url, photoDate: today })
  }
}
