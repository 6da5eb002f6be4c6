/*
 * Decides which page a notification opens, for a trainer or for a client. A table gives each
 * notification type one path builder per reader; the resolver picks the builder and hands it the
 * related ids. Some builders return a fixed path, others build one from the ids and return null
 * when the id they can't do without is missing. An unknown type gives null too.
 */
import { pathTo } from '@/core/path'
import { findRow } from '@/domain/labels'
import { NotificationType } from '@/domain/notification'

/** The fields of a notification or push that determine its target page. */
export interface News {
  notificationTypeId: number
  relatedClientId?: string | null
  relatedEntityId?: string | null
}

type Related = Omit<News, 'notificationTypeId'>
export type Reader = 'trainer' | 'client'
type FindRoute = (related: Related) => string | null

/** The path of a tab on a client's page, as trainers see it; null without a client. */
const toTab =
  (tab: 'program' | 'checkins' | 'nutrition' | 'questionnaire' | '') =>
  ({ relatedClientId }: Related): string | null =>
    relatedClientId ? pathTo`/clients/${relatedClientId}` + (tab && `/${tab}`) : null

/**
 * The page of a single check-in needs both ids. With the client 'anna' but no entity, the trainer
 * gets the list at /clients/anna/checkins; without a client, toTab returns null.
 */
function toReview(related: Related): string | null {
  const { relatedClientId, relatedEntityId } = related
  return relatedClientId && relatedEntityId
    ? pathTo`/clients/${relatedClientId}/checkins/${relatedEntityId}`
    : toTab('checkins')(related)
}

/**
 * Unlike toReview, this has no list to fall back on, so a missing entity means no page.
 */
const toOwnCheckIn = ({ relatedEntityId }: Related): string | null =>
  relatedEntityId ? pathTo`/c/checkin/${relatedEntityId}` : null

const to = (path: string) => (): string => path
const nowhere = (): null => null

const PROGRAM = { trainer: toTab('program'), client: to('/c/training') }
const CHECK_INS = { trainer: toTab('checkins'), client: toOwnCheckIn }
const NUTRITION = { trainer: toTab('nutrition'), client: to('/c/nutrition') }

const T = NotificationType

/**
 * The Record type demands an entry for each notification type and both readers, so a type added to
 * NotificationType doesn't compile until its routes are chosen here. Use `nowhere` for a reader
 * who has no page for it.
 */
const ROUTES: Readonly<Record<NotificationType, Readonly<Record<Reader, FindRoute>>>> = {
  [T.ProgramActivated]: PROGRAM,
  [T.ProgramExpired]: PROGRAM,
  [T.MacrosUpdated]: NUTRITION,
  [T.CheckInFeedback]: { trainer: nowhere, client: toOwnCheckIn },
  [T.CheckInSubmitted]: { trainer: toReview, client: toOwnCheckIn },
  [T.QuestionnaireSubmitted]: { trainer: toTab('questionnaire'), client: nowhere },
  [T.MissedWorkout]: PROGRAM,
  [T.OverdueCheckIn]: CHECK_INS,
  [T.Inactivity]: { trainer: toTab(''), client: to('/c/training') },
  [T.LowCompliance]: PROGRAM,
  [T.ProgramExpirationWarning]: PROGRAM,
  [T.CheckInPending]: CHECK_INS,
  [T.MultipleCheckInsMissed]: CHECK_INS,
  [T.WorkoutCompleted]: { trainer: toTab('program'), client: to('/c/training/history') },
  [T.DeloadInitiated]: PROGRAM,
  [T.WorkoutFeedback]: { trainer: toTab('program'), client: to('/c/training/feedback') },
  [T.ClientRegistered]: { trainer: toTab(''), client: nowhere },
  [T.FirstDiaryEntryLogged]: NUTRITION,
  [T.DailyMacroDeviationDetected]: NUTRITION,
  [T.FoodDiaryWeeklyCompliance]: NUTRITION,
}

/** The path of the page that a notification is about; null if there is none. */
export const resolveNotificationRoute = (
  { notificationTypeId, ...related }: News,
  reader: Reader = 'trainer',
): string | null => findRow(ROUTES, notificationTypeId)?.[reader](related) ?? null
