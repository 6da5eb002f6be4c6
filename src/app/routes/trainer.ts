import type { PageLoader } from '../lazyRoute'
import type { PageRoute } from './pages'

/** Pages of the trainer's area, "/". */
export const trainerPages: PageRoute[] = [
  {
    path: '',
    name: 'dashboard',
    title: 'Главная',
    load: () => import('@/dashboard/DashboardPage.vue'),
    offline: true,
  },
  { path: 'analytics', name: 'analytics', title: 'Аналитика' },
  { path: 'results', name: 'results', title: 'Результаты' },
  {
    path: 'workout-launch',
    name: 'workout-launch',
    title: 'Запись тренировки',
    load: () => import('@/workout/launch/WorkoutLaunchPage.vue'),
    offline: true,
  },
  {
    path: 'clients',
    name: 'clients',
    title: 'Клиенты',
    load: () => import('@/clients/roster/ClientsPage.vue'),
    offline: true,
  },
  { path: 'clients/invite', name: 'client-invite', title: 'Приглашение клиента' },
  {
    path: 'clients/drafts/:draftId/intro',
    name: 'client-draft-intro',
    title: 'Вводная тренировка',
    hideNav: true,
    offline: true,
  },
  {
    path: 'clients/at-risk',
    name: 'clients-at-risk',
    title: 'Клиенты с риском',
    load: () => import('@/dashboard/signals/AtRiskClientsPage.vue'),
  },
  {
    path: '/redflags',
    name: 'redflags-catalog',
    title: 'Каталог сигналов',
    load: () => import('@/dashboard/catalogue/RedFlagsCatalogPage.vue'),
  },
  { path: '/nutrition-guide', name: 'nutrition-guide', title: 'Питание в Palvano' },
  {
    path: 'clients/:clientId/history/:attachmentId',
    name: 'attachment-viewer',
    title: 'Просмотр файла',
    hideNav: true,
  },
  {
    path: 'clients/:clientId/checkins/:checkinId',
    name: 'checkin-review',
    title: 'Ревью чек-ина',
    hideNav: true,
  },
  {
    path: 'clients/:clientId/checkins/:checkinId/submit',
    name: 'checkin-submit',
    title: 'Отправка чек-ина',
    hideNav: true,
  },
  {
    path: 'clients/:clientId/programs/:programId/days/:dayId/workout',
    name: 'workout',
    title: 'Тренировка',
    load: () => import('@/workout/screen/WorkoutPage.vue'),
    hideNav: true,
    offline: true,
  },
  {
    path: 'programs',
    name: 'programs',
    title: 'Программы',
    load: () => import('@/programs/hub/ProgramsPage.vue'),
  },
  {
    path: 'programs/:programId',
    name: 'program-editor',
    title: 'Редактор программы',
    load: () => import('@/programs/template/ProgramEditorPage.vue'),
    stays: true,
    hideNav: true,
  },
  {
    path: 'exercises',
    name: 'exercises',
    title: 'Упражнения',
    load: () => import('@/exercises/ExercisesPage.vue'),
  },
  { path: 'self-training', name: 'self-training', title: 'Моя тренировка' },
  { path: 'self-training/progress', name: 'self-progress', title: 'Мой прогресс' },
  { path: 'self-training/nutrition', name: 'self-nutrition', title: 'Моё питание' },
  { path: 'self-training/food-diary', name: 'self-food-diary', title: 'Дневник питания' },
  {
    path: 'self-training/:programId',
    name: 'self-program-editor',
    title: 'Редактирование программы',
  },
  {
    path: 'self-training/workout/:programId/:dayId',
    name: 'self-workout',
    title: 'Тренировка',
    hideNav: true,
  },
  { path: 'checkin-templates', name: 'checkin-templates', title: 'Шаблоны чек-инов' },
  {
    path: 'checkin-templates/:templateId',
    name: 'checkin-template-editor',
    title: 'Шаблон чек-ина',
  },
  { path: 'questionnaires', name: 'questionnaires', title: 'Шаблоны анкет' },
  { path: 'questionnaires/:templateId', name: 'questionnaire-editor', title: 'Шаблон анкеты' },
  { path: 'notifications', name: 'notifications', title: 'Уведомления' },
  { path: 'onboarding-links', name: 'onboarding-links', title: 'Онбординг-ссылки' },
  {
    path: 'settings',
    name: 'settings',
    title: 'Настройки',
    load: () => import('@/settings/SettingsPage.vue'),
  },
]

/** Frames its tabs, "/clients/:clientId". */
export const loadClientCard: PageLoader = () => import('@/clients/card/ClientCardPage.vue')

const loadTabToCome: PageLoader = () => import('@/clients/card/NotReadyTab.vue')

export const clientCardTabs: PageRoute[] = [
  {
    path: 'overview',
    name: 'client-overview',
    load: () => import('@/clients/card/overview/ClientOverviewTab.vue'),
    offline: true,
  },
  {
    path: 'program',
    name: 'client-program',
    load: () => import('@/programs/client/ClientProgramTab.vue'),
    offline: true,
  },
  { path: 'nutrition', name: 'client-nutrition', load: loadTabToCome },
  { path: 'checkins', name: 'client-checkins', load: loadTabToCome },
  { path: 'progress', name: 'client-progress', load: loadTabToCome },
  {
    path: 'signals',
    name: 'client-signals',
    title: 'Сигналы клиента',
    load: () => import('@/dashboard/signals/ClientSignalsTab.vue'),
  },
  { path: 'questionnaire', name: 'client-questionnaire', load: loadTabToCome },
  { path: 'history', name: 'client-history', load: loadTabToCome },
]
