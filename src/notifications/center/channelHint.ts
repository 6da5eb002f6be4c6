/*
 * Lists the reminder channels a person can choose and turns a choice, together with what is
 * connected, into one sentence for the screen. The checks run in order and the first match wins:
 * the general switch for external notifications, then the chosen channel, then the automatic
 * choice. Nothing is sent or stored here.
 */
import { ReminderDeliveryMode, type MyCheckinSchedule } from '@/domain/checkinReminder'

const { Auto, Telegram, Push, InAppOnly } = ReminderDeliveryMode

export const CHANNELS = [
  { id: Auto, label: 'Авто' },
  { id: Telegram, label: 'Telegram' },
  { id: Push, label: 'Push' },
  { id: InAppOnly, label: 'Только в Palvano' },
] as const

interface ChannelHint {
  text: string
  /** The chosen channel doesn't work, so reminders appear only inside the application. */
  isWarning?: true
}

type Channels = Pick<
  MyCheckinSchedule,
  'areExternalNotificationsEnabled' | 'hasTelegram' | 'hasPush'
>

/** Explains to which channel a reminder will really be sent. */
export function describeChannel(channel: number, known: Channels): ChannelHint {
  const { areExternalNotificationsEnabled, hasTelegram, hasPush } = known
  // InAppOnly passes this check because it needs no external channel, so switching those off is no
  // reason to warn about it.
  if (!areExternalNotificationsEnabled && channel !== InAppOnly) {
    const text = 'Внешние напоминания отключены ниже в настройках уведомлений.'
    return { text, isWarning: true }
  }
  if (channel === Telegram) {
    return hasTelegram
      ? { text: 'Telegram подключён — напоминание уйдёт туда.' }
      : { text: 'Telegram не подключён — внешнее напоминание не уйдёт.', isWarning: true }
  }
  if (channel === Push) {
    return hasPush
      ? { text: 'Push подключён — напоминание уйдёт на это устройство.' }
      : { text: 'Push не подключён — внешнее напоминание не уйдёт.', isWarning: true }
  }
  if (channel === InAppOnly) return { text: 'Напоминание останется только внутри Palvano.' }
  // What remains is Auto, and any id not handled above. Telegram is tested first, so with both
  // connected the text names Telegram.
  if (hasTelegram) return { text: 'Авто выберет Telegram.' }
  if (hasPush) return { text: 'Авто выберет push.' }
  return { text: 'Внешние каналы не подключены — задача останется в Palvano.', isWarning: true }
}
