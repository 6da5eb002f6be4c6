/*
 * Maps each notification type to the page that a client opens from it. WorkoutFeedback is the only
 * one with a page; the others are null. The record is keyed by the whole enum, so a new type does
 * not compile until it has an entry here.
 */
import { NotificationType } from '@/domain/notification'

const T = NotificationType

/** What clients open from each kind of news; null where it says all there is. */
export const CLIENT_PAGES: Readonly<Record<NotificationType, string | null>> = {
  [T.ProgramActivated]: null,
  [T.ProgramExpired]: null,
  [T.MacrosUpdated]: null,
  [T.CheckInFeedback]: null,
  [T.CheckInSubmitted]: null,
  [T.QuestionnaireSubmitted]: null,
  [T.MissedWorkout]: null,
  [T.OverdueCheckIn]: null,
  [T.Inactivity]: null,
  [T.LowCompliance]: null,
  [T.ProgramExpirationWarning]: null,
  [T.CheckInPending]: null,
  [T.MultipleCheckInsMissed]: null,
  [T.WorkoutCompleted]: null,
  [T.DeloadInitiated]: null,
  [T.WorkoutFeedback]: '/c/training/feedback',
  [T.ClientRegistered]: null,
  [T.FirstDiaryEntryLogged]: null,
  [T.DailyMacroDeviationDetected]: null,
  [T.FoodDiaryWeeklyCompliance]: null,
}
