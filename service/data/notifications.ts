/*
 * Keeps the notifications of all trainers in one table, with owner and read state.
 */
import type { TrainerNotification } from '@/runtime/types'

import { table } from '../store'

export interface TrainerNotificationRow extends TrainerNotification {
  trainerId: string
  isRead: boolean
}

export const trainerNotifications = table<TrainerNotificationRow>('trainerNotifications')
