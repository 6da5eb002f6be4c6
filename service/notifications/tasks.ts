/*
 * Derives a client's tasks from the check-ins at the time of asking, so they are not stored as
 * notifications. actionsOf gives what the client can do now, and tasksOf the history with
 * completed check-ins. snooze writes a wake-up time to the check-in, which hides it from actionsOf
 * but not from tasksOf.
 */
import {
  NOTIFICATION_TYPE_LABELS,
  NotificationType,
  SnoozePreset,
  type ClientNotification,
  type ClientNotificationAction,
} from '@/domain/notification'

import { checkIns, pendingCheckIns, type CheckInRow } from '../checkIns/checkIns'
import { addDays, instantOf } from '../dates'
import { formatDate } from './events'
import { morningOf } from './mornings'

/**
 * Local clock times, which snooze turns into instants in the client's time zone.
 */
const WAKE_UP_TIMES = { [SnoozePreset.Evening]: '19:00', [SnoozePreset.Morning]: '09:00' }

/**
 * A check-in due today isn't overdue yet. The ISO dates compare correctly as text.
 */
export const titleOf = ({ dueDate }: CheckInRow, today: string): string =>
  dueDate < today ? 'Чек-ин просрочен' : 'Пора заполнить чек-ин'

/**
 * Once the time has passed the check-in counts as open again, so nothing has to clear the field.
 */
const isSnoozed = ({ snoozedUntilUtc }: CheckInRow): boolean =>
  snoozedUntilUtc !== undefined && Date.parse(snoozedUntilUtc) > Date.now()

/** The client's open check-ins, without postponed ones. */
export const actionsOf = (clientId: string, today: string): ClientNotificationAction[] =>
  pendingCheckIns(clientId)
    .filter((checkIn) => !isSnoozed(checkIn))
    .map((checkIn) => ({
      id: checkIn.id,
      title: titleOf(checkIn, today),
      body: `Срок: ${formatDate(checkIn.dueDate)}`,
      relatedEntityId: checkIn.id,
      actionUrl: null,
      actionLabel: 'Заполнить чек-ин',
    }))

/** The client's open and completed check-ins, without missed ones. */
export const tasksOf = (clientId: string, today: string): ClientNotification[] =>
  checkIns
    .filter((checkIn) => checkIn.clientId === clientId && checkIn.status !== 'missed')
    .map((checkIn) => {
      const { id, dueDate, submittedOnUtc = null } = checkIn
      const { CheckInSubmitted, CheckInPending } = NotificationType
      // The submission time alone decides between completed and open. It also dates the entry. An
      // open one has no such time and is dated 06:00 UTC on the day before it is due: due on the
      // 10th, it appears under the 9th.
      const type = submittedOnUtc ? CheckInSubmitted : CheckInPending
      return {
        id,
        notificationTypeId: type,
        notificationTypeName: NOTIFICATION_TYPE_LABELS[type],
        title: submittedOnUtc ? 'Чек-ин заполнен' : titleOf(checkIn, today),
        body: `Срок: ${formatDate(dueDate)}`,
        createdOnUtc: submittedOnUtc ?? morningOf(addDays(dueDate, -1)),
        relatedEntityId: id,
        isRead: true,
        requiresAction: true,
        resolvedOnUtc: submittedOnUtc,
      }
    })

/** Postpones the check-in until the evening or morning in the client's time zone. */
export function snooze(
  checkIn: CheckInRow,
  preset: SnoozePreset,
  client: { today: string; timeZone: string },
): void {
  const time = WAKE_UP_TIMES[preset]
  const { today, timeZone } = client
  // Evening means today only while 19:00 is still ahead: at 18:00 the check-in returns today, at
  // 19:30 tomorrow at 19:00. Morning means tomorrow at 09:00, even if it is chosen at 07:00.
  const isToday =
    preset === SnoozePreset.Evening && instantOf(today, time, timeZone).getTime() > Date.now()
  const wakeUp = instantOf(isToday ? today : addDays(today, 1), time, timeZone)
  checkIns.update(checkIn.id, { snoozedUntilUtc: wakeUp.toISOString() })
}
