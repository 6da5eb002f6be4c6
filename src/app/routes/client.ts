/*
 * Lists the pages of the client's area as data, each with a loader that fetches nothing until it
 * is called. A call first imports the area's module and then the page that it names. Paths have no
 * leading slash because they continue "/c", and the empty one is the home page. The `offline` flag
 * is set on all pages but the profile and the notifications.
 */
import { createAreaLoader } from './areaLoader'
import type { PageRoute } from './pages'

/**
 * Repeated calls share one module, since the browser keeps what `import()` has loaded.
 */
export const loadClientArea = () => import('./clientModules')

/**
 * The names are checked against the keys of `modules`, so a page has to be listed in
 * `clientModules` before it can be used here.
 */
const page = createAreaLoader(loadClientArea)

export const loadClientLayout = page('ClientLayout')

/** Lazily loaded parts of pages that must also open without a network. */
export const clientParts = [
  page('RestTimer'),
  page('RecordStepsDialog'),
  page('RecordWeightDialog'),
]

/** Pages of the client's area, "/c". */
export const clientPages: PageRoute[] = [
  {
    path: '',
    name: 'c-home',
    title: 'Главная',
    load: page('ClientHomePage'),
    stays: true,
    offline: true,
  },
  {
    path: 'training',
    name: 'c-training',
    title: 'Тренировки',
    load: page('ClientTrainingPage'),
    offline: true,
  },
  {
    path: 'training/history',
    name: 'c-training-history',
    title: 'История тренировок',
    load: page('ClientTrainingHistoryPage'),
    offline: true,
  },
  {
    path: 'training/feedback',
    name: 'c-feedback',
    title: 'Фидбек тренера',
    load: page('ClientFeedbackPage'),
    offline: true,
  },
  {
    path: 'training/:programId/:dayId',
    name: 'c-training-day',
    title: 'Тренировочный день',
    load: page('ClientTrainingDayPage'),
    offline: true,
  },
  {
    path: 'workout/:programId/:dayId',
    name: 'c-workout',
    title: 'Тренировка',
    load: page('ClientWorkoutPage'),
    hideNav: true,
    offline: true,
  },
  {
    path: 'progress',
    name: 'c-progress',
    title: 'Прогресс',
    load: page('ClientProgressPage'),
    offline: true,
  },
  {
    path: 'checkin/:checkinId',
    name: 'c-checkin',
    title: 'Чек-ин',
    load: page('ClientCheckinPage'),
    hideNav: true,
    offline: true,
  },
  {
    path: 'profile',
    name: 'c-profile',
    title: 'Профиль',
    load: page('ClientProfilePage'),
  },
  {
    path: 'nutrition',
    name: 'c-nutrition',
    title: 'Дневник питания',
    load: page('ClientNutritionPage'),
    offline: true,
  },
  {
    path: 'notifications',
    name: 'c-notifications',
    title: 'Уведомления',
    load: page('ClientNotificationsPage'),
  },
]
