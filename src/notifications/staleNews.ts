import type { QueryKey } from '@tanstack/vue-query'

import { listPracticeViews, queryKeys } from '@/core/queryKeys'
import { findRow } from '@/domain/labels'
import { NotificationType } from '@/domain/notification'

import { isForClient } from './pushRoute'
import type { Reader } from './routes'
import type { PushData } from './worker/push'

type Stale = Readonly<Record<Reader, readonly QueryKey[]>>

const { my } = queryKeys

/** Queries that every notification makes stale: the bell, the histories and the start page. */
const ALWAYS: Stale = {
  trainer: [queryKeys.notifications.all(), ...listPracticeViews()],
  client: [my.notificationCenter(), ['my', 'notifications'], my.dashboard()],
}

const CHECK_INS: Stale = {
  trainer: [queryKeys.checkins.all(), queryKeys.progress.all()],
  client: [['my', 'checkin'], my.checkinHistory()],
}
const PROGRAM: Stale = {
  trainer: [queryKeys.programs.all()],
  client: [my.program(), ['my', 'program-days-status']],
}
const TRAINING: Stale = {
  trainer: [...PROGRAM.trainer, queryKeys.workouts.all(), queryKeys.progress.all()],
  client: [
    ...PROGRAM.client,
    ...['workouts', 'day-summary', 'day-dates', 'strength'].map((part) => ['my', part]),
    my.feedback(),
  ],
}
const NUTRITION: Stale = {
  trainer: [queryKeys.nutrition.all(), ['food-diary']],
  client: [my.nutrition(), queryKeys.food.diary.all()],
}
const CLIENT: Stale = { trainer: [queryKeys.clients.all()], client: [my.profile()] }
const QUESTIONNAIRES: Stale = { trainer: [queryKeys.questionnaires.all()], client: [] }

const T = NotificationType

const STALE: Readonly<Record<NotificationType, Stale>> = {
  [T.ProgramActivated]: PROGRAM,
  [T.ProgramExpired]: PROGRAM,
  [T.MacrosUpdated]: NUTRITION,
  [T.CheckInFeedback]: CHECK_INS,
  [T.CheckInSubmitted]: CHECK_INS,
  [T.QuestionnaireSubmitted]: QUESTIONNAIRES,
  [T.MissedWorkout]: TRAINING,
  [T.OverdueCheckIn]: CHECK_INS,
  [T.Inactivity]: CLIENT,
  [T.LowCompliance]: CLIENT,
  [T.ProgramExpirationWarning]: PROGRAM,
  [T.CheckInPending]: CHECK_INS,
  [T.MultipleCheckInsMissed]: CHECK_INS,
  [T.WorkoutCompleted]: TRAINING,
  [T.DeloadInitiated]: TRAINING,
  [T.WorkoutFeedback]: TRAINING,
  [T.ClientRegistered]: CLIENT,
  [T.FirstDiaryEntryLogged]: NUTRITION,
  [T.DailyMacroDeviationDetected]: NUTRITION,
  [T.FoodDiaryWeeklyCompliance]: NUTRITION,
}

/** The keys of queries that a push makes stale. */
export function listStaleNews(data: PushData): readonly QueryKey[] {
  const reader = isForClient(data) ? 'client' : 'trainer'
  const about = findRow(STALE, Number(data.notificationTypeId))
  return [...ALWAYS[reader], ...(about?.[reader] ?? [])]
}
