/*
 * Takes an invited client from the link to a working account, and handles invitations that are
 * used up or no longer active. The tests fill in the registration form in the browser, and the
 * first one then confirms through the trainer's session that the account, its contact details and
 * the notification belong to the same client. Faults cover an invitation that loads badly and an
 * acceptance whose answer is lost. `fillIn` stops just before the account is created, so a test
 * can set a fault in between.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import type { Client } from '@/domain/client'
import type { TrainerNotification } from '@/domain/notification'

import { findClient, readBody } from './support/answers'
import { expect } from './support/journey'
import { test } from './support/signedIn'
import { signIn as enter } from './support/signIn'

const EMAIL = 'polina@mail.test'
const PASSWORD = 'Palvano-demo-1'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const heading = (page: Page, name: string) => page.getByRole('heading', { name })

const cause = (request: APIRequestContext, fault: object) =>
  request.post('/_control/faults', { data: fault })

async function fillIn(page: Page): Promise<void> {
  await page.getByLabel('Email').fill(EMAIL)
  // Too short on purpose. Filling the next field makes the error appear, and the valid number
  // replaces this one afterwards.
  await page.getByLabel('Телефон').fill('1234')
  // A full link is entered here, but the account must end up with the plain user name "polina".
  await page.getByLabel('Telegram').fill('https://t.me/polina')
  await expect(page.getByText('Введите номер телефона')).toBeVisible()
  await page.getByLabel('Телефон').fill('+7 921 555-30-18')
  // The exact label keeps this apart from the field for repeating the password.
  await page.getByLabel('Пароль *', { exact: true }).fill(PASSWORD)
  await page.getByLabel('Повторите пароль').fill(PASSWORD)
  await page.getByRole('checkbox', { name: /персональных данных/ }).click()
  // One consent is not enough: the button stays disabled until the health data consent is given
  // too.
  await expect(button(page, 'Создать аккаунт')).toBeDisabled()
  const words = page.getByText('Я даю согласие на обработку данных о здоровье')
  await words.click({ position: { x: 30, y: 8 } }) // away from the links in the text
}

test('an invitation leads to the account and into the client area', async ({
  page,
  request,
  signIn,
}) => {
  // The first fault is used up after two requests. After that only the delay applies, so the retry
  // succeeds slowly.
  await cause(request, { path: '/api/v1.0/public/invitations/*', status: 503, times: 2 })
  await cause(request, { path: '/api/v1.0/public/invitations/*', delayMs: 1500 })
  await page.goto('/invite/polina')
  await button(page, 'Попробовать снова').click()
  await expect(page.getByText('Полина, для доступа в личный кабинет')).toBeVisible()
  // The invitation code has to be gone from the address once the page has loaded.
  expect(new URL(page.url()).pathname).toBe('/invite')

  await button(page, '(полный текст)').first().click()
  // The full text of the consent names the invited person, so it is filled in from the invitation.
  await expect(page.getByRole('dialog')).toContainText('Полина')
  await button(page, 'Закрыть').click()
  await fillIn(page)
  await button(page, 'Создать аккаунт').click()
  await expect(heading(page, 'Аккаунт создан!')).toBeVisible()
  await expect(page.getByLabel('Email')).toHaveValue(EMAIL) // on the sign-in page, which opens by itself
  await page.getByLabel('Пароль').fill(PASSWORD)
  await button(page, 'Войти').click()
  await page.waitForURL(({ pathname }) => pathname.startsWith('/c'))
  await expect(page.getByRole('main')).toContainText('Полина')
  await expect(page.getByRole('dialog')).toBeHidden()

  const trainer = await signIn('trainer')
  const id = await findClient(trainer, { searchTerm: 'Полина' })
  const client = await readBody<Client>(trainer.get(`clients/${id}`))
  // Read from the trainer's side, to prove that the details typed by the client reached the
  // existing client record.
  expect(client).toMatchObject({ hasClientAccount: true, email: EMAIL, telegramUsername: 'polina' })
  const news = await readBody<TrainerNotification[]>(trainer.get('notifications/unread?limit=1'))
  expect(news).toEqual([expect.objectContaining({ relatedClientId: id })])
})

test('a client who comes back by the used invitation needs no password', async ({ page }) => {
  // Signing in first is the point here: the used invitation then leads straight into the client
  // area, with no form in between.
  await enter(page, 'client@palvano.test')
  await page.goto('/invite/ruslan')
  await button(page, 'Войти в личный кабинет').click()
  await expect(heading(page, 'Анна!')).toBeVisible()
})

test('whoever has an account already finds the way to it', async ({ page, request }) => {
  // Nobody is signed in this time, so the used invitation can offer only the way to the sign-in
  // page.
  await page.goto('/invite/ruslan')
  await expect(page.getByRole('main')).toContainText('Это приглашение уже принято')
  await expect(button(page, 'Войти в личный кабинет')).toBeVisible()
  await page.goto('/invite/zhanna')
  await expect(heading(page, 'Ссылка больше не активна')).toBeVisible()

  // another invitation in the same tab
  await page.goto('/invite/polina')
  await fillIn(page)
  // The account is created, but the browser gets no answer. The page cannot know the outcome and
  // must say so.
  await cause(request, { path: '*/accept', drop: 'after', times: 1 })
  await button(page, 'Создать аккаунт').click()
  await expect(heading(page, 'Ответ от сервера не получен')).toBeVisible()
  await button(page, 'Вернуться к форме').click()
  // Going back keeps what was typed, so the client can simply try again.
  await expect(page.getByLabel('Email')).toHaveValue(EMAIL)
  await button(page, 'Создать аккаунт').click()
  // The second attempt meets an invitation that the first one already used. It is shown as
  // accepted and not as an error, and the email is carried over to the sign-in form.
  await expect(page.getByRole('main')).toContainText('Это приглашение уже принято')
  await button(page, 'Войти в личный кабинет').click()
  await expect(page.getByLabel('Email')).toHaveValue(EMAIL)
})
