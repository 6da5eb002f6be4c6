import { pathTo } from '@/core/path'
import { NotificationType, type TrainerNotification } from '@/domain/notification'

const T = NotificationType

/** Tabs of the client card, by what the notification is about. */
const CLIENT_TABS: Readonly<Record<number, string>> = {
  [T.CheckInSubmitted]: '/checkins',
  [T.OverdueCheckIn]: '/checkins',
  [T.CheckInPending]: '/checkins',
  [T.MultipleCheckInsMissed]: '/checkins',
  [T.ProgramActivated]: '/program',
  [T.ProgramExpired]: '/program',
  [T.MissedWorkout]: '/program',
  [T.LowCompliance]: '/program',
  [T.ProgramExpirationWarning]: '/program',
  [T.WorkoutCompleted]: '/program',
  [T.DeloadInitiated]: '/program',
  [T.WorkoutFeedback]: '/program',
  [T.MacrosUpdated]: '/nutrition',
  [T.DailyMacroDeviationDetected]: '/nutrition',
  [T.QuestionnaireSubmitted]: '/questionnaire',
  [T.Inactivity]: '',
  [T.ClientRegistered]: '',
}

/** Where a trainer finds what a notification tells of; null when there is nothing to open. */
export function resolveNotificationRoute({
  notificationTypeId: type,
  relatedClientId,
  relatedEntityId,
}: Pick<TrainerNotification, 'notificationTypeId' | 'relatedClientId' | 'relatedEntityId'>):
  | string
  | null {
  if (type === T.FirstDiaryEntryLogged || type === T.FoodDiaryWeeklyCompliance) {
    return '/c/nutrition'
  }
  const tab = CLIENT_TABS[type]
  if (!relatedClientId || tab === undefined) return null
  const page = pathTo`/clients/${relatedClientId}` + tab
  return type === T.CheckInSubmitted && relatedEntityId ? pathTo`${page}/${relatedEntityId}` : page
}

/** What clients are told of and can open, by its type. */
export const CLIENT_PAGES: Readonly<Record<number, string>> = {
  [T.WorkoutFeedback]: '/c/training/feedback',
}
