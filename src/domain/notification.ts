import { findRow } from './labels'

export const NotificationType = {
  ProgramActivated: 1,
  ProgramExpired: 2,
  MacrosUpdated: 3,
  CheckInFeedback: 4,
  CheckInSubmitted: 5,
  QuestionnaireSubmitted: 6,
  MissedWorkout: 7,
  OverdueCheckIn: 8,
  Inactivity: 9,
  LowCompliance: 10,
  ProgramExpirationWarning: 11,
  CheckInPending: 12,
  MultipleCheckInsMissed: 13,
  WorkoutCompleted: 14,
  DeloadInitiated: 15,
  WorkoutFeedback: 16,
  ClientRegistered: 17,
  FirstDiaryEntryLogged: 40,
  DailyMacroDeviationDetected: 41,
  FoodDiaryWeeklyCompliance: 42,
} as const
export type NotificationType = (typeof NotificationType)[keyof typeof NotificationType]

export const NOTIFICATION_TYPE_LABELS: Readonly<Record<NotificationType, string>> = {
  1: 'Программа активирована',
  2: 'Программа истекла',
  3: 'Макросы обновлены',
  4: 'Фидбек по чек-ину',
  5: 'Чек-ин отправлен',
  6: 'Анкета заполнена',
  7: 'Пропущена тренировка',
  8: 'Просрочен чек-ин',
  9: 'Неактивность',
  10: 'Низкая комплаентность',
  11: 'Программа скоро истечёт',
  12: 'Чек-ин ожидает',
  13: 'Несколько чек-инов пропущено',
  14: 'Тренировка записана',
  15: 'Разгрузочная тренировка',
  16: 'Фидбек по тренировке',
  17: 'Новый клиент',
  40: 'Дневник питания запущен',
  41: 'Отклонение от плана питания',
  42: 'Итоги недели по питанию',
}

/** Kinds that this version doesn't know are shown by the service's name for them. */
export const labelOfNews = ({
  notificationTypeId,
  notificationTypeName,
}: Pick<TrainerNotification, 'notificationTypeId' | 'notificationTypeName'>): string =>
  findRow(NOTIFICATION_TYPE_LABELS, notificationTypeId) ?? notificationTypeName

/** The beginnings of longer words, which stay the same in all their forms. */
const stemsOf = (text: string): string[] =>
  (text.toLowerCase().match(/[\p{L}-]{5,}/gu) ?? []).map((word) => word.slice(0, 5))

/** The kind of a notification, unless its title speaks of the same. */
export function labelBesideTitle(
  news: Pick<TrainerNotification, 'notificationTypeId' | 'notificationTypeName' | 'title'>,
): string | undefined {
  const label = labelOfNews(news)
  const said = stemsOf(news.title)
  return stemsOf(label).some((stem) => said.includes(stem)) ? undefined : label
}

export interface TrainerNotification {
  id: string
  notificationTypeId: number
  notificationTypeName: string
  title: string
  body: string
  createdOnUtc: string
  relatedClientId: string | null
  relatedEntityId: string | null
}

export interface TrainerNotificationPage {
  items: TrainerNotification[]
  totalCount: number
}

/** Something that waits for the client, such as a check-in to fill in. */
export interface ClientNotificationAction {
  id: string
  title: string
  body: string
  /** The id of the check-in to fill in. */
  relatedEntityId: string | null
  actionUrl: string | null
  actionLabel: string | null
}

export interface ClientNotification {
  id: string
  notificationTypeId: number
  notificationTypeName: string
  title: string
  body: string
  createdOnUtc: string
  /** The id of the check-in, program or result. */
  relatedEntityId?: string | null
  isRead: boolean
  requiresAction: boolean
  resolvedOnUtc: string | null
}

export interface ClientNotificationCenter {
  actions: ClientNotificationAction[]
  actionCount: number
  unreadCount: number
  badgeCount: number
  recentNotifications: ClientNotification[]
}

export interface NotificationPreference {
  notificationTypeId: number
  notificationTypeName: string
  /** Whether such news is also sent by push or Telegram. */
  isEnabled: boolean
}

export const SnoozePreset = { Evening: 1, Morning: 2 } as const
export type SnoozePreset = (typeof SnoozePreset)[keyof typeof SnoozePreset]

export interface ActionSnoozeResult {
  /** "InAppOnly" when neither push nor Telegram can remind; any other value when one of them will. */
  outcome: 'InAppOnly' | (string & {})
}

export interface ClientNotificationPage {
  items: ClientNotification[]
  totalCount: number
  page: number
}
