/*
 * Maps notification types to the cached queries whose data they make outdated, separately for
 * trainers and clients. Sets of keys are defined by topic, partly built on one another, and
 * assigned to types in one table; the lookup joins the sets of the given types to those that apply
 * to every notification. Nothing is reloaded here, as callers pass the keys to the query client.
 * Vue Query matches keys by prefix unless told otherwise, so a short key such as ['food-diary']
 * covers all queries whose keys begin with it.
 */
import type { QueryKey } from '@tanstack/vue-query'

import { listPracticeViews, queryKeys } from '@/core/queryKeys'
import { findRow } from '@/domain/labels'
import { NotificationType } from '@/domain/notification'

import type { Reader } from './routes'

type Stale = Readonly<Record<Reader, readonly QueryKey[]>>

const { my } = queryKeys

/** The queries of the bell itself. */
export const BELL: Stale = {
  trainer: [queryKeys.notifications.all()],
  client: [my.notificationCenter()],
}

/** Queries that every notification makes stale: the histories and the start page. */
const ALWAYS: Stale = {
  trainer: [['notifications', 'list'], ...listPracticeViews()],
  client: [['my', 'notifications'], my.dashboard()],
}

const CHECK_INS: Stale = {
  trainer: [queryKeys.checkins.all(), queryKeys.progress.all()],
  client: [['my', 'checkin'], my.checkinHistory()],
}
const PROGRAM: Stale = {
  trainer: [queryKeys.programs.all()],
  client: [my.program(), ['my', 'program-days-status']],
}
/**
 * Contains the keys of PROGRAM, so a change to PROGRAM also affects workout news. The four names
 * in the client's list become keys such as ['my', 'workouts'].
 */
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
/**
 * The spread keeps the client's keys, while the trainer's list is replaced by a longer one that
 * adds the onboarding links.
 */
const REGISTRATION: Stale = {
  ...CLIENT,
  trainer: [...CLIENT.trainer, queryKeys.onboardingLinks.all()],
}
const QUESTIONNAIRES: Stale = { trainer: [queryKeys.questionnaires.all()], client: [] }

const T = NotificationType

/**
 * A type's set can be wider than the page it leads to: MissedWorkout opens the program for a
 * trainer, but also makes workouts and progress stale. Types that share a set repeat its keys in
 * the result, since duplicates aren't removed.
 */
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
  [T.ClientRegistered]: REGISTRATION,
  [T.FirstDiaryEntryLogged]: NUTRITION,
  [T.DailyMacroDeviationDetected]: NUTRITION,
  [T.FoodDiaryWeeklyCompliance]: NUTRITION,
}

/** The keys of queries that news of these types make stale. */
export const listStaleNews = (reader: Reader, typeIds: readonly number[]): readonly QueryKey[] => [
  ...ALWAYS[reader],
  ...typeIds.flatMap((typeId) => findRow(STALE, typeId)?.[reader] ?? []),
]
