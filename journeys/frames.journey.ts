/*
 * Checks what surrounds the pages: navigation, the consent dialog, the safety panel of a blocked
 * client, the loading of styles and scripts, keyboard focus and the way back. Tests act through
 * the page, while `/_control` requests or a second `Session` change the service behind it and
 * `page.route` cuts off files in the browser. Many steps wait for something visible before they
 * check that something else is hidden, because a hidden check passes at once on a page that hasn't
 * rendered.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn, skipTour } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const CLIENT = 'client@palvano.test'

/**
 * A preset answer rather than an error: the faults endpoint also takes status 200 with a body. It
 * is registered before sign-in by the tests that follow the link for deleting the account.
 */
const DELETION = {
  path: '/api/v1.0/account-deletions/availability',
  status: 200,
  body: { enabled: true, completesWithinHours: 24 },
}

const navigation = (page: Page) => page.getByRole('navigation', { name: 'Основная навигация' })
const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { level: 1, name })

test('a trainer finds every section, however wide the window is', async ({ page }) => {
  await signIn(page, TRAINER)
  const sidebar = page.getByRole('complementary')
  const more = navigation(page).getByRole('button', { name: 'Ещё' })
  // The sidebar takes over from the bottom bar at 1024. The order crosses that border in both
  // directions, with 1024 and 1023 right at it.
  for (const width of [390, 1024, 1023, 1440]) {
    await page.setViewportSize({ width, height: 800 })
    await expect(sidebar).toBeVisible({ visible: width >= 1024 })
    await expect(more).toBeVisible({ visible: width < 1024 })
    // Sidebar and bottom bar share the navigation's name, so a count of one shows that they aren't
    // both offered at once.
    await expect(navigation(page)).toHaveCount(1)
  }
  // Collapsed in the narrow window, the sidebar stays so until the trainer opens it.
  await expect(sidebar.getByText('Клиенты')).toBeHidden()
  await sidebar.getByRole('button', { name: 'Развернуть' }).click()
  await sidebar.getByRole('link', { name: 'Моё питание' }).click()
  await expect(heading(page, 'Моё питание')).toBeVisible()
  await expect(sidebar.locator('[aria-current=page]')).toHaveText('Моё питание')

  await page.reload()
  // The choice to expand the sidebar outlives a reload.
  await expect(sidebar.getByText('Клиенты')).toBeVisible()

  await page.setViewportSize({ width: 1440, height: 500 })
  await page.goto('/')
  const last = sidebar.getByRole('link', { name: 'Настройки' }).first()
  // Needed first, as "not in the viewport" also holds for a link that doesn't exist yet.
  await expect(last).toBeAttached()
  await expect(last).not.toBeInViewport()
  await sidebar.locator('[aria-hidden] svg').last().click() // scrolls to the hidden entries
  await expect(last).toBeInViewport({ ratio: 1 })
})

test('the sheet of the bottom bar works by keyboard alone', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 600 })
  await signIn(page, TRAINER)
  const more = navigation(page).getByRole('button', { name: 'Ещё' })
  await more.focus()
  await page.keyboard.press('Enter')
  const sheet = page.getByRole('dialog', { name: 'Навигация' })
  await expect(sheet).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(sheet).toBeHidden()
  await expect(more).toBeFocused()

  // Escape has put the focus back on the button, so Enter opens the sheet again without a click.
  await page.keyboard.press('Enter')
  const settings = sheet.getByRole('link', { name: 'Настройки' })
  // Tabs on until the link has the focus. The loop has no limit of its own: if the keyboard can't
  // reach the link, the test's timeout ends it.
  while (!(await settings.evaluate((link) => link === document.activeElement))) {
    await page.keyboard.press('Tab')
  }
  await expect(settings).toBeInViewport({ ratio: 1 })
  await page.keyboard.press('Enter')
  await expect(heading(page, 'Настройки')).toBeVisible()
  await expect(sheet).toBeHidden()
  // The settings are reached through the sheet, so the button that opens it is marked in their
  // place.
  await expect(more).toHaveClass(/text-accent-ink/)
})

test('a new trainer consents once, or deletes the account', async ({ page, request }) => {
  await request.post('/_control/faults', { data: DELETION })
  await signIn(page, 'new@palvano.test')
  const dialog = page.getByRole('dialog', { name: 'Согласие на обработку данных' })
  await expect(dialog).toBeVisible()
  // Three ways round the dialog, none of which may work: Escape, a click near the corner of the
  // window, and the shortcut, after which the client search must stay hidden.
  await page.keyboard.press('Escape')
  await page.mouse.click(5, 5)
  await page.keyboard.press('Control+k')
  await expect(dialog).toBeVisible()
  await expect(page.getByPlaceholder('Поиск клиентов')).toBeHidden()
  await dialog.getByRole('link', { name: 'Удалить аккаунт' }).click()
  await expect(dialog).toBeHidden()
  // The dialog gave way to the deletion link, but nothing has been granted, so opening another
  // page asks again.
  await page.goto('/clients')
  await dialog.getByRole('button', { name: 'Даю согласие' }).click()
  await skipTour(page)
  await page.reload()
  await expect(heading(page, 'Клиенты')).toBeVisible()
  await expect(dialog).toBeHidden()
})

test('a client whose consent is incomplete is asked again, but not on the profile', async ({
  page,
  request,
}) => {
  const consent = (consentType: string, isGranted: boolean) => ({ consentType, isGranted })
  const body = [consent('general_pd', true), consent('health_data', false)]
  const path = '/api/v1.0/clients/me/consents'
  await request.post('/_control/faults', { data: DELETION })
  // Limited to GET, so that the consent given later still reaches the service.
  await request.post('/_control/faults', { data: { method: 'GET', path, status: 200, body } })
  await signIn(page, CLIENT)
  const dialog = page.getByRole('dialog', { name: 'Согласие на обработку данных' })
  await expect(dialog.getByRole('button', { name: 'Выйти' })).toBeVisible()
  await dialog.getByRole('link', { name: 'Удалить аккаунт' }).click()
  await expect(page).toHaveURL(/\/c\/profile/)
  await expect(dialog).toBeHidden()
  await expect(page.getByText('Доступ будет закрыт, данные удалены')).toBeInViewport()
  await navigation(page).getByRole('link', { name: 'Прогресс' }).click()
  await dialog.getByRole('button', { name: 'Даю согласие' }).click()
  await expect(dialog).toBeHidden()
  // From here on the service's own record is read; with the preset answer in place the reload
  // would find the consent incomplete again.
  await request.delete('/_control/faults')
  await page.reload()
  await expect(heading(page, 'Прогресс')).toBeVisible()
  await expect(dialog).toBeHidden()
})

test('a blocked client sees only the safety panel, writes to support and is let back', async ({
  page,
  playwright,
  service,
}) => {
  const context = await playwright.request.newContext({ baseURL: service.origin })
  // A session apart from the page's, so the block can change behind the page's back. Its context
  // is created by hand and has to be disposed of at the end.
  const client = await Session.start(context, CLIENT)
  const { authorizationContext } = await (await client.get('auth/permissions')).json()
  const setBlock = (blocked: boolean) =>
    client.put(`safety/relationships/${authorizationContext.clientId}/block`, { blocked })
  await setBlock(true)

  await signIn(page, CLIENT)
  const panel = page.getByRole('region', { name: 'Поддержка и безопасность' })
  await expect(panel).toContainText('Вы заблокировали обмен')
  await expect(heading(page, /Анна/)).toBeHidden()
  await expect(page.getByRole('button', { name: 'Уведомления' })).toBeHidden()
  // The workout page has neither header nor bottom bar, but its error page needs both.
  await page.goto('/c/workout/program/day')
  await expect(panel).toContainText('Вы заблокировали обмен')
  await expect(page.getByRole('button', { name: 'Выйти из аккаунта' })).toBeVisible()
  await navigation(page).getByRole('link', { name: 'Профиль' }).click()
  await expect(heading(page, 'Профиль')).toBeVisible()
  await navigation(page).getByRole('link', { name: 'Главная' }).click()

  await panel.getByRole('button', { name: 'Пожаловаться' }).click()
  await panel.getByRole('textbox').fill('Тренер пишет по ночам')
  await panel.getByRole('button', { name: 'Снять мою блокировку' }).click()
  await panel.getByRole('button', { name: 'Подтвердить' }).click()
  const back = page.getByRole('button', { name: 'Вернуться к приложению' })
  // The block is lifted, but a typed report is still unsent: the way back stays disabled until it
  // has been accepted.
  await expect(back).toBeDisabled()
  await panel.getByRole('button', { name: 'Отправить обращение' }).click()
  await expect(panel).toContainText('Обращение принято поддержкой')
  await back.click()
  await expect(heading(page, /Анна/)).toBeVisible()
  await expect(page.getByRole('button', { name: 'Уведомления' })).toBeVisible()

  // A block that ended between two visits isn't in the way.
  await setBlock(true)
  await page.reload()
  await expect(panel).toContainText('Вы заблокировали обмен')
  await page.goto('/support')
  await setBlock(false)
  await page.goto('/c')
  await expect(heading(page, /Анна/)).toBeVisible()
  await context.dispose()
})

test('nothing of the old trainer stays when the client gets another one', async ({
  page,
  request,
}) => {
  const moveTo = (trainer: string) =>
    request.post(`/_control/accounts/${CLIENT}`, { data: { trainer } })
  // Returning to the tab refreshes the data.
  const comeBack = () => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))

  await moveTo('trainer2@palvano.test')
  await signIn(page, CLIENT)
  const messenger = page.getByRole('link', { name: 'Написать тренеру в Telegram' })
  await expect(page.getByRole('button', { name: 'Уведомления' })).toBeVisible()
  await expect(messenger).toBeHidden() // this trainer has no messenger name
  // Counted from here, so the loads of signing in don't matter. Zero at the end means that the
  // trainer changed twice without a page reload.
  let loads = 0
  page.on('load', () => (loads += 1))

  await moveTo(TRAINER)
  await comeBack()
  // The link has to appear with one trainer and go again with the other. Checking both directions
  // shows that the old trainer's link isn't kept.
  await expect(messenger).toHaveAttribute('href', /marina/)
  await moveTo('trainer2@palvano.test')
  await comeBack()
  await expect(messenger).toBeHidden()
  await expect(page.getByRole('button', { name: 'Уведомления' })).toBeVisible()
  await expect(heading(page, /Анна/)).toBeVisible()
  await expect(page.locator('[data-sonner-toast]')).toHaveCount(0)
  expect(loads).toBe(0)
})

test('a stylesheet that comes early does not undo the look', async ({ page }) => {
  await signIn(page, CLIENT)
  await page.goto('/c')
  await page.getByRole('button', { name: 'Записать вес' }).click()
  // The computed style is checked, since the field would be visible without its look too.
  await expect(page.getByLabel('Вес, кг')).not.toHaveCSS('border-top-width', '0px')
  await page.goto('/privacy')
  // Sizes from 20 to 29 px pass; the 32 px that browsers usually give an unstyled h1 don't.
  await expect(heading(page, /Политика/i)).toHaveCSS('font-size', /^2\dpx$/)
})

test('a stylesheet that gets lost is requested once more', async ({ page }) => {
  const main = '**/assets/index-*.css*'
  // Cuts off one request, so the page gets its look only if it asks a second time.
  await page.route(main, (route) => route.abort(), { times: 1 })
  await page.goto('/privacy')
  await expect(heading(page, /Политика/i)).toHaveCSS('font-size', /^2\dpx$/)
  // Without `times` the repeated request is cut off as well. `goto` loads a new document, which
  // needs the stylesheet again, and the message has to show without it.
  await page.route(main, (route) => route.abort())
  await page.goto('/terms')
  await expect(heading(page, 'Не удалось загрузить приложение')).toBeVisible()
})

test('an application that can’t be fetched says so, and comes with the next try', async ({
  page,
}) => {
  // With these scripts cut off, the message can't depend on them.
  await page.route('**/assets/index-*.js', (route) => route.abort())
  await page.goto('/privacy')
  await expect(heading(page, 'Не удалось загрузить приложение')).toBeVisible()
  // The routes go before the click, or the reload would fail in the same way.
  await page.unrouteAll()
  await page.getByRole('button', { name: 'Перезагрузить' }).click()
  await expect(heading(page, /Политика/i)).toBeVisible()
})

test('a laptop shows the whole menu of a trainer', async ({ page, isMobile }) => {
  test.skip(isMobile, 'fingers need higher rows')
  await signIn(page, TRAINER)
  // Pairs of window height and the lowest entry that has to fit whole: down to the settings at
  // 800, but only to the trainer's own food at 650.
  for (const [height, last] of [
    [800, 'Настройки'],
    [650, 'Моё питание'],
  ] as const) {
    await page.setViewportSize({ width: 1366, height })
    const entry = navigation(page).getByRole('link', { name: last })
    await expect(entry).toBeInViewport({ ratio: 1 })
  }
})

test('the first stop of the keyboard leads past the navigation', async ({ page }) => {
  await signIn(page, CLIENT)
  for (const path of ['/c/profile', '/support']) {
    await page.goto(path)
    // Waits for the page, so that the link exists when Tab is pressed. Each `goto` brings a new
    // document, where the first Tab counts from the top.
    await expect(heading(page, /Профиль|Поддержка/)).toBeVisible()
    await page.keyboard.press('Tab')
    await expect(page.getByRole('link', { name: 'Перейти к содержанию' })).toBeFocused()
    await page.keyboard.press('Enter')
    await expect(page.getByRole('main')).toBeFocused()
  }
})

test('from a section of a legal document the way back leads to its contents', async ({ page }) => {
  await page.goto('/privacy')
  const link = page.getByRole('link', { name: 'Трансграничная передача' })
  await link.click()
  await expect(page.getByRole('heading', { name: /^7\. / })).toBeInViewport()
  // Shows that the page really scrolled away; otherwise the last check would pass even if going
  // back did nothing.
  await expect(link).not.toBeInViewport()
  await page.goBack()
  await expect(link).toBeInViewport()
})
