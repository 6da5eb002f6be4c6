/*
 * Supplies the tour's steps as plain data, one ordered list for the desktop layout and one for the
 * mobile layout. Small helpers fill in the page, the `data-tour` name and the side of the popover,
 * so the two builders mostly list texts in the order in which they are shown. `runTour` picks one
 * builder at its start, turns the steps into the library's format and uses `page` and `query` to
 * decide whether it must navigate before it shows a step. Neighbouring steps on the same page with
 * the same query follow each other without navigation, so the order of the list also decides how
 * often pages change.
 */
import type { Alignment, Side } from 'driver.js'

/**
 * One stop of the tour. `element` becomes the selector `[data-tour="…"]`, so it must match the
 * attribute in the page's markup. Its prefix matters too: `runTour` doesn't wait for names that
 * begin with `sidebar-`, `topbar-` or `mobile-`, while others get up to 10 seconds to appear.
 */
export interface TourStep {
  /** The `data-tour` name of the highlighted element; the last step has none. */
  element?: string
  /** The page with the element. */
  page: string
  /**
   * Query values that the route must have besides the path. Just the names given here are
   * compared, so other parameters in the address don't cause navigation, and a step without a
   * query accepts whatever the page has.
   */
  query?: Record<string, string>
  popover: { title: string; description: string; side?: Side; align?: Alignment }
}

/** A step whose popover stands below an element at the top of the page. */
const below = (
  page: string,
  element: string,
  title: string,
  description: string,
  align: Alignment = 'start',
): TourStep => ({ element, page, popover: { title, description, side: 'bottom', align } })

/**
 * Both layouts share the element, page and title, and pass their own description. The popover
 * stands above the library.
 */
const atBaseLibrary = (description: string): TourStep => ({
  element: 'exercises-base-library',
  page: '/exercises',
  popover: { title: 'Библиотека упражнений', description, side: 'top', align: 'start' },
})

/**
 * For entries of the sidebar, with the popover to their right. The page is `/`, so a step after
 * `/onboarding-links` or `/settings` first leads back to the dashboard.
 */
const besideMenu = (
  element: string,
  title: string,
  description: string,
  align: Alignment = 'center',
): TourStep => ({ element, page: '/', popover: { title, description, side: 'right', align } })

/**
 * `section` is used twice: 'poses' gives the element `settings-poses` and the address
 * `/settings?section=poses`. Both must keep the same name. Going from 'branding' to 'poses'
 * changes the query alone, which still counts as a move because `runTour` compares it.
 */
const inSettings = (section: string, title: string, description: string, side: Side): TourStep => ({
  element: `settings-${section}`,
  page: '/settings',
  query: { section },
  popover: { title, description, side, align: 'start' },
})

/**
 * Without an element nothing is highlighted, and the library puts the popover in the middle of the
 * screen.
 */
const last = (description: string): TourStep => ({
  page: '/',
  popover: { title: 'Готово! Вы на старте', description },
})

/**
 * Returns a list of one step or none, so that the builders can spread it in place. Were the step
 * kept while the widget is absent, the tour would wait 10 seconds for its element, as the name has
 * none of the frame's prefixes.
 */
const checklist = (isShown: boolean, description: string): TourStep[] =>
  isShown ? [below('/', 'onboarding-widget', 'Чек-лист начала работы', description)] : []

/**
 * Gives 17 steps with the checklist and 16 without, which is also the total in the popover's
 * progress text. The steps from `sidebar-analytics` to `topbar-notifications` all belong to `/`,
 * so one navigation serves the four of them.
 */
export const buildDesktopTourSteps = (hasChecklist: boolean): TourStep[] => [
  below(
    '/',
    'dashboard-greeting',
    'Добро пожаловать в Palvano!',
    'Это ваша главная панель. Здесь вы видите ключевые метрики, задачи, требующие внимания, и последнюю активность.',
  ),
  ...checklist(
    hasChecklist,
    'Три простых шага для настройки платформы: добавить упражнения, создать программу и пригласить клиента.',
  ),
  besideMenu(
    'sidebar-nav',
    'Навигация',
    'Все разделы платформы доступны из бокового меню. Давайте пройдёмся по основным.',
    'start',
  ),
  atBaseLibrary(
    'Более 100 базовых упражнений как отправная точка. Главное — создавайте свои упражнения для клиентов и стройте персональную профессиональную библиотеку.',
  ),
  below(
    '/programs',
    'programs-page-title',
    'Программы тренировок',
    'Создавайте шаблоны программ с мезоциклами и тренировочными днями, назначайте их клиентам и отслеживайте выполнение.',
  ),
  below(
    '/clients',
    'clients-page-title',
    'Ваши клиенты',
    'Управляйте клиентами, назначайте программы и отслеживайте прогресс. Добавляйте клиентов напрямую или через ссылку-приглашение для самостоятельной регистрации.',
  ),
  below(
    '/checkin-templates',
    'checkin-templates-page-title',
    'Шаблоны чек-инов',
    'Настройте, какие данные клиент отправляет в регулярных чек-инах: вес, замеры, фото прогресса, самочувствие и любые другие поля.',
  ),
  below(
    '/questionnaires',
    'questionnaires-page-title',
    'Шаблоны анкет',
    'Анкеты заполняются клиентами при онбординге. Соберите информацию о целях, опыте тренировок, травмах и ограничениях ещё до начала работы.',
  ),
  below(
    '/onboarding-links',
    'onboarding-links-page-title',
    'Ссылки-приглашения',
    'Два способа пригласить клиента: персональное приглашение из карточки клиента или многоразовая ссылка для самостоятельной регистрации с прикреплённой анкетой.',
  ),
  besideMenu(
    'sidebar-analytics',
    'Аналитика',
    'Подробная статистика по клиентам, тренировкам и чек-инам в одном месте.',
  ),
  besideMenu(
    'sidebar-self-training',
    'Своя тренировка',
    'Тренируйтесь сами — создавайте личные программы, записывайте результаты и отслеживайте свой прогресс.',
  ),
  below(
    '/',
    'topbar-search',
    'Глобальный поиск',
    'Быстро находите клиентов, упражнения и программы по названию.',
    'end',
  ),
  below(
    '/',
    'topbar-notifications',
    'Уведомления',
    'Пропущенные тренировки, ожидающие чек-ины, истекающие программы — все события здесь.',
    'end',
  ),
  inSettings(
    'branding',
    'Брендирование',
    'Загрузите логотип, настройте фирменный цвет, приветственное сообщение и фото-гайд для клиентов.',
    'left',
  ),
  inSettings('poses', 'Позы для фото', 'Системные позы для прогресс-фото доступны всем.', 'left'),
  besideMenu(
    'sidebar-settings',
    'Настройки',
    'Здесь ваш профиль, брендирование и цветовая тема. Этот тур можно перезапустить из раздела «Внешний вид».',
  ),
  last(
    'Начните с чек-листа на главной — добавьте упражнения, создайте программу и пригласите первого клиента. Удачи!',
  ),
]

/**
 * Gives 13 steps with the checklist and 12 without. The sidebar's and topbar's steps are replaced
 * by `mobile-nav-more` and `mobile-search`. The layout is read once when the tour starts, so this
 * list stays in use even if the window is widened meanwhile.
 */
export const buildMobileTourSteps = (hasChecklist: boolean): TourStep[] => [
  below(
    '/',
    'dashboard-greeting',
    'Добро пожаловать в Palvano!',
    'Это ваша главная панель с метриками и задачами.',
  ),
  ...checklist(hasChecklist, 'Три шага для старта: упражнения, программа и клиент.'),
  atBaseLibrary(
    'Более 100 базовых упражнений — создавайте свои и стройте персональную библиотеку.',
  ),
  below(
    '/programs',
    'programs-page-title',
    'Программы тренировок',
    'Шаблоны программ с мезоциклами. Назначайте клиентам и отслеживайте.',
  ),
  below(
    '/clients',
    'clients-page-title',
    'Ваши клиенты',
    'Управление клиентами — добавляйте напрямую или через ссылку-приглашение.',
  ),
  below(
    '/checkin-templates',
    'checkin-templates-page-title',
    'Шаблоны чек-инов',
    'Настройте поля чек-ина: вес, замеры, фото, самочувствие.',
  ),
  below(
    '/questionnaires',
    'questionnaires-page-title',
    'Шаблоны анкет',
    'Анкеты для онбординга — соберите данные о целях и опыте клиента.',
  ),
  below(
    '/onboarding-links',
    'onboarding-links-page-title',
    'Ссылки-приглашения',
    'Ссылки для самостоятельной регистрации клиентов с анкетой.',
  ),
  inSettings(
    'branding',
    'Брендирование',
    'Логотип, фирменный цвет и приветственное сообщение для клиентов.',
    'bottom',
  ),
  inSettings('poses', 'Позы для фото', 'Системные позы для прогресс-фото.', 'bottom'),
  {
    element: 'mobile-nav-more',
    page: '/',
    popover: {
      title: 'Ещё разделы',
      description: 'Аналитика, своя тренировка, уведомления и настройки — всё здесь.',
      side: 'top',
      align: 'end',
    },
  },
  below('/', 'mobile-search', 'Поиск', 'Быстрый поиск клиентов, упражнений и программ.', 'end'),
  last(
    'Начните с чек-листа на главной — добавьте упражнения, создайте программу и пригласите клиента. Тур можно перезапустить в Настройки → Внешний вид. Удачи!',
  ),
]
