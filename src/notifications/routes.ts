import { findRow } from '@/domain/labels'
import type { TrainerNotification } from '@/domain/notification'

import { NEWS } from './newsTable'

/** Where a trainer finds what a notification tells of; null when there is nothing to open. */
export const resolveNotificationRoute = ({
  notificationTypeId,
  ...related
}: Pick<TrainerNotification, 'notificationTypeId' | 'relatedClientId' | 'relatedEntityId'>):
  | string
  | null => findRow(NEWS, notificationTypeId)?.findRoute(related) ?? null
