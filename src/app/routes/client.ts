import type { PageRoute } from './pages'

/** Pages of the client's area, "/c". */
export const clientPages: PageRoute[] = [
  {
    path: '',
    name: 'c-home',
    title: 'Главная',
    load: () => import('@/home/ClientHomePage.vue'),
    offline: true,
  },
  {
    path: 'training',
    name: 'c-training',
    title: 'Тренировки',
    load: () => import('@/workout/training/ClientTrainingPage.vue'),
    offline: true,
  },
  {
    path: 'training/history',
    name: 'c-training-history',
    title: 'История тренировок',
    load: () => import('@/workout/training/ClientTrainingHistoryPage.vue'),
    offline: true,
  },
  {
    path: 'training/feedback',
    name: 'c-feedback',
    title: 'Фидбек тренера',
    load: () => import('@/workout/training/ClientFeedbackPage.vue'),
    offline: true,
  },
  {
    path: 'training/:programId/:dayId',
    name: 'c-training-day',
    title: 'Тренировочный день',
    load: () => import('@/workout/training/ClientTrainingDayPage.vue'),
    offline: true,
  },
  {
    path: 'workout/:programId/:dayId',
    name: 'c-workout',
    title: 'Тренировка',
    load: () => import('@/workout/screen/ClientWorkoutPage.vue'),
    hideNav: true,
    offline: true,
  },
  { path: 'progress', name: 'c-progress', title: 'Прогресс' },
  { path: 'checkin/:checkinId', name: 'c-checkin', title: 'Чек-ин', hideNav: true },
  {
    path: 'profile',
    name: 'c-profile',
    title: 'Профиль',
    load: () => import('@/settings/profile/ClientProfilePage.vue'),
  },
  { path: 'nutrition', name: 'c-nutrition', title: 'Дневник питания' },
  { path: 'notifications', name: 'c-notifications', title: 'Уведомления' },
]
