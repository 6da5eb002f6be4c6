/*
 * Drives the trainer's card of a client in a browser: pausing, archiving and deleting, stepping
 * between clients by keyboard, the layout on a narrow phone, and opening a card while the service
 * is out. Most tests begin with openCard, which signs in and reaches the client through the
 * search, and several go on through the card's menu. Failures are arranged by requests to the
 * /_control paths, sent beside the page. Elements are found by their Russian accessible names, so
 * a changed label breaks the lookups.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { listViolations } from './support/listViolations'
import { signIn } from './support/signIn'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Looks inside the named navigation, so that a link with the same text elsewhere on the page is
 * not taken for a tab.
 */
const tab = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Разделы клиента' }).getByRole('link', { name })
const menuEntry = (page: Page, name: string) => page.getByRole('menuitem', { name })
const openMenu = (page: Page) => button(page, 'Действия с клиентом').click()

/**
 * Waits for the client's name as the main heading, so callers start on the card itself and can use
 * its address or menu straight away.
 */
async function openCard(page: Page, name: string): Promise<void> {
  await signIn(page, 'trainer@palvano.test')
  await page.keyboard.press('Control+k')
  await page.getByRole('textbox', { name: 'Поиск' }).fill(name)
  await page.getByRole('region', { name: 'Клиенты' }).getByRole('button', { name }).click()
  await expect(page.getByRole('heading', { level: 1, name })).toBeVisible()
}

/**
 * The path is relative to the API root and may hold wildcards. The fields of answer are spread
 * beside it and say which requests are hit, how, and how often.
 */
const fail = (request: APIRequestContext, path: string, answer: object) =>
  request.post('/_control/faults', { data: { path: `/api/v1.0/${path}`, ...answer } })

test('a trainer pauses a client, and archives them once that is confirmed', async ({ page }) => {
  await openCard(page, 'Юлия Соколова')
  await openMenu(page)
  await menuEntry(page, 'Поставить на паузу').click()
  await expect(page.getByText('Клиент поставлен на паузу')).toBeVisible()
  await expect(page.locator('header').getByText('На паузе')).toBeVisible()

  // Cancelling comes first: focus must return to the menu button, and the entry must still be
  // there for the second round, which confirms.
  await openMenu(page)
  await menuEntry(page, 'Архивировать').click()
  await button(page, 'Отмена').click()
  await expect(button(page, 'Действия с клиентом')).toBeFocused()
  await openMenu(page)
  await menuEntry(page, 'Архивировать').click()
  await button(page, 'Подтвердить').click()
  await expect(page.getByText('Клиент архивирован')).toBeVisible()

  await tab(page, 'История').click()
  await expect(tab(page, 'История')).toHaveAttribute('aria-current', 'page')
  // The reload throws away what the page held in memory, so the archived status and the selected
  // tab both have to be restored.
  await page.reload()
  await expect(page.locator('header').getByText('Архив')).toBeVisible()
  // A ratio of 1 asks for the whole tab to be in view, not just an edge of it.
  await expect(tab(page, 'История')).toBeInViewport({ ratio: 1 })
  await expect(tab(page, 'История')).toHaveAttribute('aria-current', 'page')
})

test('Alt and the arrows step through the clients of the list, tab by tab', async ({
  page,
  isMobile,
}) => {
  test.skip(isMobile, 'a phone has no such keys')
  await signIn(page, 'trainer@palvano.test')
  await page.goto('/clients')
  await page.getByRole('link', { name: 'Тамара Гвоздева' }).click()
  await tab(page, 'Сигналы').click()
  await page.keyboard.press('Alt+ArrowRight')
  await expect(page.getByRole('heading', { level: 1, name: 'Полина' })).toBeVisible()
  await expect(tab(page, 'Сигналы')).toHaveAttribute('aria-current', 'page')

  // With the menu open, the arrow must not change the client. Escape closes the menu, and one step
  // back then reaches the first client; had the earlier press counted, it would end at the second
  // one.
  await openMenu(page)
  await page.keyboard.press('Alt+ArrowRight')
  await page.keyboard.press('Escape')
  await page.keyboard.press('Alt+ArrowLeft')
  await expect(page.getByRole('heading', { level: 1, name: 'Тамара Гвоздева' })).toBeVisible()
})

test('on the narrowest phone a client with a long name leaves the screen to the work', async ({
  page,
  isMobile,
}) => {
  test.skip(!isMobile, 'a desktop has room')
  // Set before the card is opened, so that the page is laid out at this width from the start.
  await page.setViewportSize({ width: 320, height: 568 })
  await openCard(page, 'Екатерина Вознесенская-Преображенская')
  const work = page.getByRole('heading', { name: 'Текущая программа' })
  await expect(work).toBeInViewport()
  // The distance in CSS pixels from the top of the viewport to the heading. Below 280 of 568, what
  // stands above the work takes less than half of the screen.
  const top = await work.evaluate((title) => title.getBoundingClientRect().top)
  expect(top).toBeLessThan(280)
  expect(await listViolations(page)).toEqual([])

  // The violations are listed a second time because the first run saw the page without these
  // details. Pressing Enter also shows that the button works from the keyboard.
  await button(page, 'Всё о клиенте').press('Enter')
  await expect(page.getByRole('link', { name: '@ekaterina_palvano' })).toBeVisible()
  expect(await listViolations(page)).toEqual([])
})

async function removeClient(page: Page): Promise<void> {
  await openMenu(page)
  await menuEntry(page, 'Удалить клиента').click()
  await button(page, 'Удалить').click()
}

test('a deleted client is gone, also for who opens their card again', async ({ page }) => {
  await openCard(page, 'Полина')
  // Kept before the deletion, after which the page leaves for the list.
  const card = page.url()
  await removeClient(page)
  await expect(page.getByText('Клиент удалён')).toBeVisible()
  await expect(page).toHaveURL(/\/clients$/)
  await page.goto(card)
  await expect(page.getByText('Клиент не найден')).toBeVisible()
})

test('a deletion whose answer was lost is told as what it is', async ({ page, request }) => {
  await openCard(page, 'Жанна Ткаченко')
  // The DELETE takes effect but its answer is dropped, once. The page must report the deletion as
  // done, not as failed.
  await fail(request, 'clients/*', { method: 'DELETE', drop: 'after', times: 1 })
  await removeClient(page)
  await expect(page.getByText('Клиент удалён')).toBeVisible()
  await expect(page).toHaveURL(/\/clients$/)
})

test('what was begun about a client stays until it is sent or cleared', async ({ page }) => {
  await openCard(page, 'Павел Громов')
  await openMenu(page)
  await menuEntry(page, 'Пожаловаться или заблокировать').click()
  const dialog = page.getByRole('dialog', { name: 'Поддержка и безопасность' })
  await dialog.getByRole('button', { name: 'Пожаловаться' }).click()
  await dialog.getByRole('textbox').fill('Пишет по ночам')
  // Escape must not discard the text: a reminder appears instead, and going back in the history
  // keeps the dialog too. Once the field is empty, the same key closes it and focus returns to the
  // menu button.
  await page.keyboard.press('Escape')
  await expect(page.getByText(/^Отправьте обращение или очистите текст/)).toBeVisible()
  await page.goBack()
  await expect(dialog.getByRole('textbox')).toHaveValue('Пишет по ночам')
  await dialog.getByRole('textbox').fill('')
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  await expect(button(page, 'Действия с клиентом')).toBeFocused()
})

test('without the service a card that was seen opens, and another one comes by itself', async ({
  page,
  request,
}) => {
  await openCard(page, 'Анна Ковалёва')
  // Waits for content further down the card, so that its data have arrived before the service goes
  // away.
  await expect(page.getByText('Динамика веса')).toBeVisible()
  const seen = page.url()
  await request.post('/_control/outage', { data: { api: true } })
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Анна Ковалёва' })).toBeVisible()
  // Swaps the client id for an invented one: an address ending in abc-1/overview then ends in
  // somebody/overview. That card was never loaded, so nothing saved can stand in for it. If the
  // address ended differently, replace would leave it unchanged and the seen card would open
  // again.
  await page.goto(seen.replace(/[\w-]+\/overview$/, 'somebody/overview'))
  await expect(page.getByText('Не удалось загрузить карточку клиента')).toBeVisible()
  await request.post('/_control/outage', { data: { api: false } })
  // Nothing is clicked once the service is back, so the page has to ask again on its own, and the
  // longer timeout leaves room for that. Not found is the right answer for the invented id.
  await expect(page.getByText('Клиент не найден')).toBeVisible({ timeout: 20_000 })
})
