import type { TrainerNotification } from '@/domain/notification'

import { table } from '../store'

export interface TrainerNotificationRow extends TrainerNotification {
  trainerId: string
  isRead: boolean
}

export const trainerNotifications = table<TrainerNotificationRow>('trainerNotifications')

/** Up to when a client has read their news; the row's id is the client's. */
export const readMarks = table<{ id: string; readUntil: string }>('readMarks')
