/*
 * Journeys through the guided tour for trainers: a complete round on a slow line, the meaning of
 * the back button, a tour that can't load, and one that is stopped by unsaved input. Delays and
 * canned answers are set through the control endpoints of the test service, which also tell how
 * often the completion was reported. Phones have fewer steps than desktops, so several
 * expectations depend on isMobile.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn, signOut, skipTour } from './support/signIn'

const COMPLETE = '/api/v1.0/trainers/me/onboarding-tour/complete'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const welcome = (page: Page) =>
  page.getByRole('alertdialog', { name: 'Добро пожаловать в Palvano!' })
const step = (page: Page, title: string) => page.getByRole('dialog', { name: title, exact: true })
/**
 * Both conditions apply to the same element: it is a target of the tour, and driver.js has marked
 * it as the active one.
 */
const highlighted = (page: Page) => page.locator('[data-tour].driver-active-element')

/**
 * The test service keeps the requests it has received, and the length of the list for this path is
 * the number of reports.
 */
const countCompletions = async (request: APIRequestContext): Promise<number> =>
  (await (await request.get('/_control/requests', { params: { path: COMPLETE } })).json()).length

test.beforeEach(async ({ request }) => {
  // An answer of 204 means that there is no announcement to show, so none can come between the
  // dialogs of these tests.
  const path = '*/in-app-announcements/claim'
  await request.post('/_control/faults', { data: { path, status: 204 } })
})

test('a new trainer is shown around once, also over slow lines', async ({
  page,
  request,
  isMobile,
}) => {
  await request.post('/_control/faults', { data: { path: '/api/*', delayMs: 600 } })
  const pictures: string[] = []
  // The listener is added before the sign-in so that no early request is missed. The pictures must
  // not be fetched while the consent is still open.
  page.on('request', (sent) => void (sent.url().includes('/mascots/') && pictures.push(sent.url())))
  await signIn(page, 'new@palvano.test')
  await expect(button(page, 'Даю согласие')).toBeVisible()
  expect(pictures).toEqual([])
  await button(page, 'Даю согласие').click()
  await expect(welcome(page)).toBeVisible()
  // Neither Escape nor the back button may dismiss the welcome, as the press on «Начать тур» below
  // still needs it.
  await page.keyboard.press('Escape')
  await page.goBack()
  await button(page, 'Начать тур').click()

  const total = isMobile ? 13 : 17
  const titles: string[] = []
  // The number of collected titles is also the number of finished steps: with none collected the
  // popover must say "1 / 17" on a desktop.
  while (titles.length < total) {
    const popover = page.getByRole('dialog')
    await expect(popover).toContainText(`${titles.length + 1} / ${total}`)
    // The counter and the end of the busy state are awaited before the title is read, as it might
    // otherwise still be that of the previous step.
    await expect(popover).not.toHaveAttribute('aria-busy')
    titles.push((await popover.locator('.driver-popover-title').textContent()) ?? '')
    // The title has been added already, so the count equals the total only on the last step, the
    // one that highlights nothing.
    await expect(highlighted(page)).toHaveCount(titles.length < total ? 1 : 0)
    await page.getByRole('button', { name: /^(Далее|Готово)$/ }).click()
  }
  // A repeated title would make the set smaller than the total, so this proves that no step was
  // shown twice.
  expect(new Set(titles).size).toBe(total)
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect.poll(() => countCompletions(request)).toBe(1)
  await page.reload()
  // The heading is awaited first because toBeHidden passes at once on a page that hasn't rendered
  // yet.
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  await expect(welcome(page)).toBeHidden()
})

test('the back button means «Назад», whatever page the tour began on', async ({
  page,
  isMobile,
}) => {
  await signIn(page, 'trainer@palvano.test')
  await page.goto('/settings?section=appearance')
  await button(page, 'Пройти тур заново').click()
  const first = step(page, 'Добро пожаловать в Palvano!')
  await expect(first).toBeVisible()
  // There is no earlier step to go back to, so the first one stays, with the focus on its button,
  // and the tour doesn't leave the page.
  await page.goBack()
  await expect(first).toBeVisible()
  await expect(button(page, 'Далее')).toBeFocused()

  await button(page, 'Далее').click()
  // The step about navigation exists only on desktops. On phones the library follows the first
  // step directly.
  if (!isMobile) {
    const menu = step(page, 'Навигация')
    await expect(menu).toBeVisible()
    // A press on the page outside the popover must not end the tour: going back still leads to the
    // first step.
    await page.mouse.click(100, 250)
    await page.goBack()
    await expect(first).toBeVisible()
    await button(page, 'Далее').click()
    await expect(menu).toBeVisible()
    await button(page, 'Далее').click()
  }
  const library = step(page, 'Библиотека упражнений')
  await expect(library).toBeVisible()
  await expect(page).toHaveURL('/exercises')
  await page.goBack()
  // Back from the library means the previous step on the page where that step belongs, "/", and
  // not the settings where the tour was started.
  await expect(isMobile ? first : step(page, 'Навигация')).toBeVisible()
  await expect(page).toHaveURL('/')
})

test('a tour that can not go on says so and leaves all as it was', async ({
  page,
  context,
  isMobile,
}) => {
  test.skip(isMobile, 'phones have no sidebar to put back')
  const isSidebarClosed = () =>
    page.evaluate(() => localStorage.getItem('palvano-sidebar-collapsed'))
  // An init script runs at every load of this page, so the sidebar is also collapsed after the
  // reload below.
  await page.addInitScript(() => localStorage.setItem('palvano-sidebar-collapsed', 'true'))
  await signIn(page, 'trainer2@palvano.test')
  await expect(welcome(page)).toBeVisible()
  // Blocked only after the page itself has loaded, so that what fails is just the part fetched
  // when the tour starts.
  await page.route('**/assets/*', (route) => route.abort())
  await button(page, 'Начать тур').click()
  await expect(page.getByText('Не удалось загрузить тур.')).toBeVisible()
  await page.unroute('**/assets/*')
  await page.reload() // until then, some browsers don't request the failed file again
  await button(page, 'Начать тур').click()
  await expect(step(page, 'Добро пожаловать в Palvano!')).toBeVisible()
  expect(await isSidebarClosed()).toBe('true')

  // The tour must end with the session: its overlay would block the sign-in button.
  const other = await context.newPage()
  await other.setViewportSize({ width: 390, height: 844 })
  await other.goto('/clients')
  await skipTour(other)
  await signOut(other)
  await button(page, 'Обновить страницу').click()
  await page.waitForURL(/welcome/)
})

test('whoever stays with what they have typed is not shown around', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(!isMobile, 'the same at a desk')
  await signIn(page, 'trainer2@palvano.test')
  // The trainer's own data comes three seconds late, which leaves time to fill in the field before
  // the welcome covers it.
  await request.post('/_control/faults', {
    data: { path: '/api/v1.0/trainers/me', delayMs: 3000 },
  })
  await page.goto('/clients/invite')
  const name = page.getByRole('textbox').first()
  await name.fill('Первая встреча')
  await button(page, 'Начать тур').click()
  // Staying on the form stops the tour, and what was typed must survive both this and the welcome
  // that is closed afterwards.
  await button(page, 'Вернуться').click()
  await expect(page.getByText('Тур остановлен')).toBeVisible()
  await skipTour(page)
  await expect(welcome(page)).toBeHidden()
  await expect(name).toHaveValue('Первая встреча')
})
