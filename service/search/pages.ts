/**
 * Describes the pages that a trainer can find through the search, each with a visible title, a
 * route to open and extra search words. The search matches the title and the words together, but
 * only the title decides whether a page is ranked first, and the words aren't sent to the browser.
 * The route also serves as the id of the search result, so each entry needs its own.
 */
interface Page {
  title: string
  route: string
  /** More words by which people find the page. */
  words: string
}

/**
 * The section is part of the query string, so the ten sections have different routes although they
 * share one path.
 */
const settings = (section: string): string => `/settings?section=${section}`

/** Pages of the trainer's area that the search offers. */
export const searchablePages: Page[] = [
  { title: 'Профиль', route: settings('profile'), words: 'имя фамилия аватар email почта пароль' },
  { title: 'Внешний вид', route: settings('appearance'), words: 'тема тёмная светлая тур' },
  { title: 'Бренд', route: settings('branding'), words: 'логотип цвет приветствие фото-гайд' },
  { title: 'Позы для фото', route: settings('poses'), words: 'ракурсы' },
  { title: 'Демо-клиент', route: settings('demo-client'), words: 'пример' },
  { title: 'Данные и согласия', route: settings('consents'), words: 'персональные отозвать' },
  { title: 'Уведомления', route: settings('notifications'), words: 'push пуш настройки' },
  { title: 'Telegram-бот', route: settings('telegram'), words: 'телеграм мессенджер' },
  { title: 'О приложении', route: settings('about'), words: 'android iphone скачать установить' },
  { title: 'Аккаунт', route: settings('account'), words: 'удалить удаление' },
  { title: 'Настройки', route: '/settings', words: '' },
  { title: 'Аналитика', route: '/analytics', words: 'статистика практика' },
  { title: 'Результаты', route: '/results', words: 'лента тренировки' },
  { title: 'Приглашения', route: '/onboarding-links', words: 'ссылки анкета регистрация' },
  { title: 'Шаблоны чек-инов', route: '/checkin-templates', words: 'отчёты' },
  { title: 'Анкеты', route: '/questionnaires', words: 'опросники вопросы' },
  { title: 'История уведомлений', route: '/notifications', words: 'события' },
]
