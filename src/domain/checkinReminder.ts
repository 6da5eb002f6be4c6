export const ReminderDeliveryMode = { Auto: 1, Telegram: 2, Push: 3, InAppOnly: 4 } as const
export type ReminderDeliveryMode = (typeof ReminderDeliveryMode)[keyof typeof ReminderDeliveryMode]

/** When and how a client wants to be reminded of the next check-in. */
export interface CheckinReminderSettings {
  /** From 1 (Monday) to 7; for weekly and fortnightly check-ins. */
  dayOfWeek: number | null
  /** From 1 to 28; only for monthly check-ins. */
  dayOfMonth: number | null
  /** HH:MM, by the client's own clock. */
  localTime: string
  deliveryModeId: number
}

/** A check-in that the trainer has assigned, as the client's reminder settings see it. */
export interface MyCheckinSchedule {
  id: string
  templateName: string
  frequencyId: number
  frequencyName: string
  nextWindowOpensOn: string
  preferredDayOfWeek: number | null
  preferredDayOfMonth: number | null
  /** HH:MM, or with seconds. */
  reminderTimeLocal: string
  reminderDeliveryModeId: number
  isReminderConfigured: boolean
  areExternalNotificationsEnabled: boolean
  hasTelegram: boolean
  hasPush: boolean
}
