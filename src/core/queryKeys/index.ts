import { filters, group, id, key, nothing } from './build'
import { clientKeys } from './clients'
import { food } from './food'
import { onboarding } from './onboarding'
import { my, selfTraining } from './own'
import { trainingKeys } from './training'

/**
 * Keys of all cached answers. Invalidating a key refreshes every answer whose key begins with it, so the
 * order of elements matters.
 */
export const queryKeys = {
  ...clientKeys,
  ...trainingKeys,
  selfTraining,
  my,
  food,
  trainer: group(['trainer'], {
    profile: nothing,
    branding: nothing,
    emailStatus: nothing,
    telegramStatus: nothing,
  }),
  notifications: group(['notifications'], {
    list: filters,
    stats: nothing,
    unreadCount: nothing,
    unread: nothing,
  }),
  onboarding,
  onboardingLinks: group(['onboarding-links'], { list: nothing, detail: id }),
  demo: group(['demo'], {}),
  pushTokens: {
    all: key(['push-tokens'], nothing),
    mine: key(['push-tokens', 'me'], nothing),
  },
}

/** Queries whose answers cover all clients of a trainer. */
export const listPracticeViews = () => [
  queryKeys.dashboard.all(),
  queryKeys.analytics.data(),
  queryKeys.workoutFeed.all(),
]

/** Queries whose answers contain the trainer's own exercises. */
export const listOwnExercises = () => [queryKeys.exercises.all(), queryKeys.exerciseCatalog.all()]
