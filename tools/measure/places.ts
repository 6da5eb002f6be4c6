import type { Page } from '@playwright/test'

export interface Place {
  name: string
  /** The selector of the link or button that opens the place. */
  press: string
  /** The selector of an element of its content, since headings appear before the data. */
  shows: string
  /** The page on which a dialog or menu is opened. Missing for pages and tabs. */
  on?: string
}

const page = (name: string, path: string, shows: string): Place => ({
  name: `page "${name}"`,
  press: `a[href="${path}"]`,
  shows: `main:has(h1) ${shows}`,
})

const tab = (name: string, path: string, shows: string): Place => ({
  name: `tab "${name}"`,
  press: `nav[aria-label="Разделы клиента"] a[href$="/${path}"]`,
  shows: `main ${shows}`,
})

const dialog = (name: string, on: string, press: string): Place => ({
  name: `dialog "${name}"`,
  on,
  press: `main ${press}`,
  shows: '[role="dialog"] :is(button, input)',
})

const menu = (name: string, on: string, press: string): Place => ({
  name: `menu "${name}"`,
  on,
  press: `main ${press}`,
  shows: '[role="menu"] [role="menuitem"]',
})

export const trainerPlaces: Place[] = [
  page('Запись', '/workout-launch', 'article h2'),
  page('Аналитика', '/analytics', '[role="progressbar"]'),
  page('Результаты', '/results', 'section article'),
  page('Клиенты', '/clients', 'tbody [title]'),
  page('Ссылки', '/onboarding-links', '[aria-label^="QR-код"]'),
  page('Программы', '/programs', '[role="tabpanel"] article h2'),
  page('Упражнения', '/exercises', '[aria-label="Удалить упражнение"]'),
  page('Моя тренировка', '/self-training', '[aria-label^="Результаты"]'),
  page('Чек-ины', '/checkin-templates', '[aria-label^="Действия с шаблоном"]'),
  page('Уведомления', '/notifications', '[aria-label="Вид уведомлений"] ~ * li'),
  page('Анкеты', '/questionnaires', '[aria-label^="Действия с шаблоном"]'),
  page('Настройки', '/settings', 'form input'),
  page('Главная', '/', '[aria-label^="Уровень риска"]'),
  menu('Клиент', '/clients', 'tbody [aria-haspopup="menu"]'),
  dialog('Заметка', '/clients', 'tbody [title$="заметку"]'),
  dialog('Упражнение', '/exercises', '[aria-label="Редактировать упражнение"]'),
  dialog('Инвентарь', '/exercises', '[data-slot="popover-trigger"]'),
  dialog('QR-код', '/onboarding-links', '[aria-label^="QR-код"]'),
  menu('Шаблон', '/checkin-templates', '[aria-label^="Действия с шаблоном"]'),
  menu('Сигнал', '/', '[aria-label="Ещё"]'),
]

/** The tabs on a client's page. */
export const cardPlaces: Place[] = [
  tab('Программа', 'program', '[aria-label^="Переместить"]'),
  tab('Питание', 'nutrition', '[aria-label^="Назначенные цели"]'),
  tab('Чек-ины', 'checkins', '[aria-label^="Частота"]'),
  tab('Прогресс', 'progress', '[aria-label^="Шаги"]'),
  tab('Анкета', 'questionnaire', '[aria-label^="Открыть фото"]'),
  tab('История', 'history', '[aria-label="Действия с файлом"]'),
  tab('Обзор', 'overview', '[aria-label^="График веса"]'),
]

export const clientPlaces: Place[] = [
  page('Тренировки', '/c/training', '[aria-label="Выполнено"]'),
  page('Прогресс', '/c/progress', '[aria-label^="График веса"]'),
  page('Питание', '/c/nutrition', '[data-entry-id]'),
  page('Профиль', '/c/profile', 'a[href="/c/notifications"]'),
  page('Главная', '/c', '[aria-label="Шаги сегодня"]'),
  dialog('Количество', '/c/nutrition', '[aria-label^="Изменить количество"]'),
  dialog('Добавить', '/c/nutrition', '[aria-label="Добавить в завтрак"]'),
]

/** Presses, and resolves to the milliseconds until the place is painted. */
export async function measurePress(page: Page, { press, shows }: Place): Promise<number> {
  const target = page.locator(press).filter({ visible: true }).first()
  await target.hover()
  await page.waitForTimeout(200) // people take at least as long from hovering to pressing
  const watching = await page.evaluateHandle((selector) => {
    const press = new Promise<PointerEvent>((resolve) =>
      document.addEventListener('pointerdown', resolve, { capture: true, once: true }),
    )
    const painted = press.then(async ({ timeStamp }) => {
      do await new Promise(requestAnimationFrame)
      while (!document.querySelector(selector))
      await new Promise((resolve) => setTimeout(resolve)) // a frame is painted after its callbacks
      return performance.now() - timeStamp
    })
    return { painted }
  }, shows)
  await page.mouse.down()
  await page.mouse.up()
  return watching.evaluate(({ painted }) => painted)
}

export async function leavePopup(page: Page): Promise<void> {
  await page.keyboard.press('Escape')
  await page.locator('[role="dialog"], [role="menu"]').waitFor({ state: 'detached' })
}

/** Opens a page by its link in the sidebar or, on phones, in the bottom bar. */
export async function openPage(page: Page, path: string): Promise<void> {
  if (new URL(page.url()).pathname === path) return
  await page.locator(`a[href="${path}"]`).filter({ visible: true }).first().click()
  await page.waitForURL(`**${path}`)
}
