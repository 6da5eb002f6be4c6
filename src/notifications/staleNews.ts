import type { QueryKey } from '@tanstack/vue-query'

import { queryKeys } from '@/core/queryKeys'
import { findRow } from '@/domain/labels'
import { NotificationType } from '@/domain/notification'

import { isForClient } from './pushRoute'
import type { PushData } from './worker/push'

const CHECK_INS = [queryKeys.checkins.all()]
const PROGRAMS = [queryKeys.programs.all(), queryKeys.workouts.all()]
const TRAINING = [...PROGRAMS, ['workout-feed'], queryKeys.progress.all()]
const NUTRITION = [queryKeys.nutrition.all(), ['food-diary']]
const CLIENTS = [queryKeys.clients.all()]

const T = NotificationType

/** Of what trainers see, the answers that each kind of news makes stale. */
const STALE: Readonly<Record<NotificationType, readonly QueryKey[]>> = {
  [T.ProgramActivated]: PROGRAMS,
  [T.ProgramExpired]: PROGRAMS,
  [T.MacrosUpdated]: NUTRITION,
  [T.CheckInFeedback]: CHECK_INS,
  [T.CheckInSubmitted]: [...CHECK_INS, queryKeys.progress.all()],
  [T.QuestionnaireSubmitted]: [queryKeys.questionnaires.all()],
  [T.MissedWorkout]: TRAINING,
  [T.OverdueCheckIn]: CHECK_INS,
  [T.Inactivity]: CLIENTS,
  [T.LowCompliance]: CLIENTS,
  [T.ProgramExpirationWarning]: PROGRAMS,
  [T.CheckInPending]: CHECK_INS,
  [T.MultipleCheckInsMissed]: CHECK_INS,
  [T.WorkoutCompleted]: TRAINING,
  [T.DeloadInitiated]: TRAINING,
  [T.WorkoutFeedback]: TRAINING,
  [T.ClientRegistered]: CLIENTS,
  [T.FirstDiaryEntryLogged]: NUTRITION,
  [T.DailyMacroDeviationDetected]: NUTRITION,
  [T.FoodDiaryWeeklyCompliance]: NUTRITION,
}

/** The answers of which a push says that they are no longer true, the bell's included. */
export function listStaleNews(data: PushData): readonly QueryKey[] {
  if (isForClient(data)) return [['my'], queryKeys.food.diary.all()]
  const about = findRow(STALE, Number(data.notificationTypeId)) ?? []
  return [queryKeys.notifications.all(), queryKeys.dashboard.all(), ...about]
}
