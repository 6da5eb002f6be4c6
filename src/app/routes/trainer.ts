/*
 * Declares the route tables of the trainer's area and the loaders of its layout and client card.
 * Rows name their component by a key, which `page` turns into a loader; index.ts then makes route
 * records of them with `toRouteRecord`, under "/" or under "clients/:clientId", and collects the
 * loaders of rows marked `offline`. A path that begins with a slash is absolute, yet its row
 * remains a child of "/", so the trainer's guard covers it too. The order of rows doesn't settle
 * conflicts: the router ranks fixed segments above parameters, so "clients/at-risk" isn't taken
 * for a client.
 */
import { createAreaLoader } from './areaLoader'
import type { PageRoute } from './pages'

/** Loads the module through which all pages of the area are loaded. */
export const loadTrainerArea = () => import('./trainerModules')

/**
 * The import function is handed over without being called. This constant has to stay above the
 * tables, because they call `page` while this module is being evaluated. The names given to it are
 * keys of `modules` in trainerModules.ts, such as "ClientsPage", so a renamed key must be changed
 * in both files.
 */
const page = createAreaLoader(loadTrainerArea)

/**
 * Serves index.ts in two places: as the component of "/" and as the result of `findArea`, through
 * which the layout starts loading before the router exists. A signed-in visitor gets it for a path
 * that is neither public nor in the client's area. That area needs a slash or the end of the path
 * right after "/c", so "/clients/42" leads to this layout, while "/c/nutrition" leads to the
 * client's.
 */
export const loadTrainerLayout = page('AppLayout')

/** Pages of the trainer's area, "/". */
export const trainerPages: PageRoute[] = [
  {
    path: '',
    name: 'dashboard',
    title: 'Главная',
    load: page('DashboardPage'),
    stays: true,
    offline: true,
  },
  {
    path: 'analytics',
    name: 'analytics',
    title: 'Аналитика',
    load: page('AnalyticsPage'),
  },
  {
    path: 'results',
    name: 'results',
    title: 'Результаты',
    load: page('ResultsPage'),
  },
  {
    path: 'workout-launch',
    name: 'workout-launch',
    title: 'Запись тренировки',
    load: page('WorkoutLaunchPage'),
    offline: true,
  },
  {
    path: 'clients',
    name: 'clients',
    title: 'Клиенты',
    load: page('ClientsPage'),
    offline: true,
  },
  {
    path: 'clients/invite',
    name: 'client-invite',
    title: 'Приглашение клиента',
    load: page('ClientInvitePage'),
  },
  {
    path: 'clients/drafts/:draftId/intro',
    name: 'client-draft-intro',
    title: 'Вводная тренировка',
    load: page('ClientDraftIntroPage'),
    hideNav: true,
    offline: true,
  },
  {
    path: 'clients/at-risk',
    name: 'clients-at-risk',
    title: 'Клиенты с риском',
    load: page('AtRiskClientsPage'),
  },
  {
    path: '/redflags',
    name: 'redflags-catalog',
    title: 'Каталог сигналов',
    load: page('RedFlagsCatalogPage'),
  },
  {
    path: '/nutrition-guide',
    name: 'nutrition-guide',
    title: 'Питание в Palvano',
    load: page('NutritionGuidePage'),
  },
  {
    path: 'clients/:clientId/history/:attachmentId',
    name: 'attachment-viewer',
    title: 'Просмотр файла',
    load: page('AttachmentViewerPage'),
    hideNav: true,
  },
  {
    path: 'clients/:clientId/checkins/:checkinId',
    name: 'checkin-review',
    title: 'Ревью чек-ина',
    load: page('CheckinReviewPage'),
    hideNav: true,
  },
  {
    path: 'clients/:clientId/checkins/:checkinId/submit',
    name: 'checkin-submit',
    title: 'Отправка чек-ина',
    load: page('CheckinSubmitPage'),
    hideNav: true,
  },
  {
    path: 'clients/:clientId/programs/:programId/days/:dayId/workout',
    name: 'workout',
    title: 'Тренировка',
    load: page('WorkoutPage'),
    hideNav: true,
    offline: true,
  },
  {
    path: 'programs',
    name: 'programs',
    title: 'Программы',
    load: page('ProgramsPage'),
  },
  {
    path: 'programs/:programId',
    name: 'program-editor',
    title: 'Редактор программы',
    load: page('ProgramEditorPage'),
    stays: true,
    hideNav: true,
  },
  {
    path: 'exercises',
    name: 'exercises',
    title: 'Упражнения',
    load: page('ExercisesPage'),
  },
  {
    path: 'self-training',
    name: 'self-training',
    title: 'Моя тренировка',
    load: page('SelfTrainingPage'),
    offline: true,
  },
  {
    path: 'self-training/progress',
    name: 'self-progress',
    title: 'Мой прогресс',
    load: page('SelfProgressPage'),
    offline: true,
  },
  {
    path: 'self-training/nutrition',
    name: 'self-nutrition',
    title: 'Моё питание',
    load: page('SelfNutritionPage'),
    offline: true,
  },
  {
    path: 'self-training/food-diary',
    name: 'self-food-diary',
    title: 'Дневник питания',
    load: page('SelfFoodDiaryPage'),
    offline: true,
  },
  {
    path: 'self-training/:programId',
    name: 'self-program-editor',
    title: 'Редактирование программы',
    load: page('SelfProgramEditorPage'),
  },
  {
    path: 'self-training/workout/:programId/:dayId',
    name: 'self-workout',
    title: 'Тренировка',
    load: page('SelfWorkoutPage'),
    hideNav: true,
    offline: true,
  },
  {
    path: 'checkin-templates',
    name: 'checkin-templates',
    title: 'Шаблоны чек-инов',
    load: page('CheckinTemplatesPage'),
  },
  {
    path: 'checkin-templates/:templateId',
    name: 'checkin-template-editor',
    title: 'Шаблон чек-ина',
    load: page('CheckinTemplateEditorPage'),
  },
  {
    path: 'questionnaires',
    name: 'questionnaires',
    title: 'Шаблоны анкет',
    load: page('QuestionnairesPage'),
  },
  {
    path: 'questionnaires/:templateId',
    name: 'questionnaire-editor',
    title: 'Шаблон анкеты',
    load: page('QuestionnaireEditorPage'),
  },
  {
    path: 'notifications',
    name: 'notifications',
    title: 'Уведомления',
    load: page('NotificationsPage'),
  },
  {
    path: 'onboarding-links',
    name: 'onboarding-links',
    title: 'Онбординг-ссылки',
    load: page('OnboardingLinksPage'),
  },
  {
    path: 'settings',
    name: 'settings',
    title: 'Настройки',
    load: page('SettingsPage'),
  },
]

/** The page around the client's tabs, "/clients/:clientId". */
export const loadClientCard = page('ClientCardPage')

/**
 * Tabs become children of "clients/:clientId". The router merges the `meta` of parent and child,
 * so a tab without a title keeps "Клиент" from the card, while "client-signals" replaces it with
 * its own. The names "client-overview" and "client-nutrition" are also targets of redirects in
 * index.ts: an address without a tab, "/clients/42", goes to the first, and
 * "/clients/42/food-diary" to the second. No tab sets `stays`, so its component is recreated for
 * another client, although the card around it is kept.
 */
export const clientCardTabs: PageRoute[] = [
  {
    path: 'overview',
    name: 'client-overview',
    load: page('ClientOverviewTab'),
    offline: true,
  },
  {
    path: 'program',
    name: 'client-program',
    load: page('ClientProgramTab'),
    offline: true,
  },
  { path: 'nutrition', name: 'client-nutrition', load: page('ClientNutritionTab') },
  { path: 'checkins', name: 'client-checkins', load: page('ClientCheckinsTab') },
  { path: 'progress', name: 'client-progress', load: page('ClientProgressTab') },
  {
    path: 'signals',
    name: 'client-signals',
    title: 'Сигналы клиента',
    load: page('ClientSignalsTab'),
  },
  { path: 'questionnaire', name: 'client-questionnaire', load: page('ClientQuestionnaireTab') },
  { path: 'history', name: 'client-history', load: page('ClientHistoryTab') },
]
