/*
 * Walks a trainer through invitation links: making one by keyboard, downloading its QR code,
 * ending it, and meeting lost, failed and empty answers. The page is driven through its visible
 * texts, while listStored asks the API in a session of its own, so what the screen claims is
 * compared with what the server holds. Faults are set before the step that should meet them and
 * cover only the given method on the links path.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import type { OnboardingLink } from '@/domain/onboarding'

import { readBody } from './support/answers'
import { readCodes } from './support/barcodeReader'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * The heading must match exactly, so a card whose title merely contains this one is not picked.
 */
const card = (page: Page, title: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name: title, exact: true }) })

const fault = (request: APIRequestContext, method: string, answer: object) =>
  request.post('/_control/faults', {
    data: { method, path: '/api/v1.0/onboarding-links*', ...answer },
  })

async function openLinks(page: Page): Promise<void> {
  await signIn(page, TRAINER)
  await page.goto('/onboarding-links')
  await expect(card(page, 'Заявки из Telegram')).toContainText('3 / 10')
}

async function listStored(request: APIRequestContext): Promise<OnboardingLink[]> {
  return readBody((await Session.start(request, TRAINER)).get('onboarding-links'))
}

test('a link is made by keyboard, printed as a code, and ended', async ({
  page,
  playwright,
  service,
}) => {
  await openLinks(page)
  await button(page, 'Создать ссылку').click()
  const dialog = page.getByRole('dialog', { name: 'Создать ссылку-приглашение' })
  // Focus has to be in the first field already, as the typing below goes to whatever has focus.
  await expect(dialog.getByLabel('Название')).toBeFocused()
  await page.keyboard.type('Пробная неделя')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await page.getByRole('option', { name: 'Питание и режим дня' }).press('Enter')
  await page.keyboard.press('Tab')
  // A fraction has to be refused with a message while the dialog stays open.
  await page.keyboard.type('2,5')
  await page.keyboard.press('Enter')
  await expect(dialog).toContainText('Введите целое число без точки и запятой')
  // Selects the refused "2,5" so that typing replaces it; otherwise the field would hold "2,512".
  await page.keyboard.press('ControlOrMeta+a')
  await page.keyboard.type('12')

  // closed by mistake: the input is kept, and "none" can be chosen again
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  await button(page, 'Создать ссылку').click()
  await expect(dialog.getByLabel('Название')).toHaveValue('Пробная неделя')
  const questionnaire = dialog.getByRole('combobox', { name: 'Шаблон анкеты' })
  await questionnaire.click()
  await page.getByRole('option', { name: 'Без анкеты' }).click()
  await expect(questionnaire).toHaveText('Без анкеты')
  await questionnaire.click()
  await page.getByRole('option', { name: 'Стартовая анкета' }).click()
  await button(page, 'Создать').click()

  const link = card(page, 'Пробная неделя')
  await expect(link).toContainText('Анкета: Стартовая анкета')
  await expect(link).toContainText('0 / 12')
  // No lifetime was entered, so these 30 days are the form's default.
  await expect(link).toContainText('30 дн.')
  // This context shares no cookies with the browser, unlike page.request, so signing in here can't
  // disturb the page's session. It isn't a fixture, so the test has to dispose of it.
  const request = await playwright.request.newContext({ baseURL: service.origin })
  const stored = (await listStored(request)).find(({ title }) => title === 'Пробная неделя')

  await button(page, 'QR-код: Пробная неделя').click()
  // Waiting starts before the click, since a download that began earlier than the wait would be
  // missed.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    button(page, 'Скачать PNG').click(),
  ])
  expect(download.suggestedFilename()).toBe('qr-Пробная неделя.png')
  // The picture is decoded again and must hold exactly one code, with the join address built from
  // the code stored on the server.
  expect(await readCodes(await download.path())).toEqual([`${service.origin}/join/${stored?.code}`])
  await page.keyboard.press('Escape')

  await button(page, 'Деактивировать: Пробная неделя').click()
  // Cancelling must leave the link active, which is why the same button is pressed a second time
  // below.
  await button(page, 'Отмена').click()
  await expect(link).toContainText('Активна')
  await button(page, 'Деактивировать: Пробная неделя').click()
  await button(page, 'Подтвердить').click()
  await expect(link).toContainText('Деактивирована')
  await expect(button(page, 'Деактивировать: Пробная неделя')).toBeHidden()
  // The link is found by id. If it were gone, the empty object would leave status undefined and
  // the next line would fail with a clear difference.
  const { status } = (await listStored(request)).find(({ id }) => id === stored?.id) ?? {}
  expect(status).toBe('Deactivated')
  await request.dispose()
})

test('a link whose answer was lost is made once', async ({ page, playwright, service }) => {
  await openLinks(page)
  // Only one answer is dropped, so a repeated request gets through. The user should see neither an
  // error nor a second link.
  await fault(page.request, 'POST', { drop: 'after', times: 1 })
  await button(page, 'Создать ссылку').click()
  await page.getByLabel('Название').fill('Для новичков')
  await button(page, 'Создать').click()
  await expect(card(page, 'Для новичков')).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page.getByText('Не удалось подключиться')).toHaveCount(0)
  const request = await playwright.request.newContext({ baseURL: service.origin })
  const titles = (await listStored(request)).map(({ title }) => title)
  // The card alone would not prove this: a repeat that made another link would give a length of 2
  // here.
  expect(titles.filter((title) => title === 'Для новичков')).toHaveLength(1)
  await request.dispose()
})

test('links that did not come are no empty list, and one that ends says so', async ({ page }) => {
  await signIn(page, TRAINER)
  await fault(page.request, 'GET', { status: 500 })
  // Installed before the page opens, so that the page's timers and dates run on the fake clock
  // from the start.
  await page.clock.install()
  await page.goto('/onboarding-links')
  await expect(page.getByText('Не удалось загрузить ссылки')).toBeVisible()
  await expect(page.getByText('Созданные ссылки не потеряны.')).toBeVisible()
  await page.request.delete('/_control/faults')
  await button(page, 'Повторить').click()

  const link = card(page, 'Заявки из Telegram')
  await expect(link).toContainText('Активна')
  // Later list requests fail again, so the change to "Истекла" can't come from a fresh answer; the
  // page has to work it out from the data it already has.
  await fault(page.request, 'GET', { status: 500 })
  // 40 × 86,400,000 ms is 40 days. Setting the time fires no timers, so the clock then runs for 20
  // seconds to let the page notice.
  await page.clock.setSystemTime(Date.now() + 40 * 86_400_000)
  await page.clock.runFor(20_000)
  await expect(link).toContainText('Истекла')
  await expect(button(page, 'Деактивировать: Заявки из Telegram')).toBeHidden()
})

test('who has no links yet begins with the first', async ({ page }) => {
  await signIn(page, TRAINER)
  // A successful answer with an empty list, unlike the 500 above, is what may show the invitation
  // to make a first link.
  await fault(page.request, 'GET', { status: 200, body: [] })
  await page.goto('/onboarding-links')
  await button(page, 'Создать первую ссылку').click()
  await expect(page.getByRole('dialog', { name: 'Создать ссылку-приглашение' })).toBeVisible()
})
