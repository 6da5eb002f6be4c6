/*
 * Plays push notifications against simulated phone plugins and checks both ends: what the page
 * shows, and which devices the service has on record for the person. playPushes answers the plugin
 * calls from one small state object, so a test scripts the replies to the permission question
 * before the launch and may change the permission later. The order is the same throughout: set the
 * answers, keep a session, then launch. Messages reach the running page through shell.tell, or
 * come along with a launch.
 */
import type { Page } from '@playwright/test'

import { readBody } from './support/answers'
import { listViolations } from './support/listViolations'
import type { Session } from './support/session'
import { expect, PUSH_TAP, SHELLS, test, type Shell } from './support/shell'

/**
 * Asks the service with the person's own session, not through the page, so it shows what was
 * really registered or removed.
 */
const readDevices = (person: Session) =>
  readBody<{ platform: string }[]>(person.get('notifications/push-tokens/me'))

const toast = (page: Page, text: string) => page.getByRole('listitem').filter({ hasText: text })

const banner = (page: Page) => page.getByRole('complementary', { name: 'Уведомления выключены' })

/** Simulates the phone's question for permission, and the push vendor's tokens. */
function playPushes(shell: Shell, answers: string[]) {
  // Shared by the three answers below and by the test that gets it back: a granted request is what
  // the next check reports.
  const phone = { permission: 'prompt', tokens: 0 }
  shell.answer('FirebaseMessaging.checkPermissions', () => ({ receive: phone.permission }))
  shell.answer('FirebaseMessaging.requestPermissions', () => {
    // Each request uses up one reply, and once the list is empty the last permission stays. With
    // ['prompt', 'granted'] the first press leaves 'prompt', so the banner still has something to
    // offer, and the second press grants.
    phone.permission = answers.shift() ?? phone.permission
    return { receive: phone.permission }
  })
  // The first call turns 0 into 1 and later calls leave it, so the phone keeps the token phone-1.
  shell.answer('FirebaseMessaging.getToken', () => ({ token: `phone-${(phone.tokens ||= 1)}` }))
  return phone
}

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('pushes are offered, come, and lead to what they tell of', async ({
      page,
      shell,
      signIn,
    }) => {
      const client = await signIn('client')
      playPushes(shell, ['prompt', 'granted'])
      await shell.keepSignedIn(client)
      await shell.launch()
      const offer = page.getByRole('alertdialog', { name: 'Включить уведомления?' })
      await offer.getByRole('button', { name: 'Включить' }).click()
      await expect(offer).toBeHidden()

      await banner(page).getByRole('button', { name: 'Включить' }).click()
      await expect(toast(page, 'Уведомления включены')).toBeVisible()
      await expect(banner(page)).toBeHidden()
      const name = { android: 'Android', iphone: 'Ios' }[platform]
      // Polled because the service may hear of the device after the banner has gone. The array
      // must match in length too, so a second registration would fail here.
      await expect.poll(() => readDevices(client)).toMatchObject([{ platform: name }])

      const data = { notificationTypeId: '3', recipientTypeId: '2', notificationId: 'n1' }
      const notification = { title: 'План обновлён', data }
      await shell.tell('FirebaseMessaging.notificationReceived', { notification })
      await toast(page, 'План обновлён').getByRole('button', { name: 'Открыть' }).click()
      await expect(page).toHaveURL(/\/c\/nutrition$/)

      // Replaces the type and the id but keeps the recipient, so the different address comes from
      // the type alone. A new id makes each message a separate one.
      const feedback = { ...data, notificationTypeId: '16', notificationId: 'n2' }
      await shell.tell(PUSH_TAP, { notification: { data: feedback } })
      await expect(page).toHaveURL(/\/c\/training\/feedback$/)
      // This time the message comes with the launch instead of being told to an open page. It has
      // the type of n1, so it must lead to the same address.
      await shell.launch(undefined, { data: { ...data, notificationId: 'n3' } })
      await expect(page).toHaveURL(/\/c\/nutrition$/)

      await page.getByRole('button', { name: 'Выйти из аккаунта' }).click()
      // Signing out has to undo both halves: the token in the phone, once, and the device in the
      // service's list.
      await expect.poll(() => shell.callsOf('FirebaseMessaging.deleteToken')).toHaveLength(1)
      await expect.poll(() => readDevices(client)).toEqual([])
      await shell.keepSignedIn(await signIn('trainer'))
      await shell.launch()
      await page.getByRole('link', { name: 'Клиенты' }).first().click()
      await expect(page).toHaveURL(/\/clients$/)
      // n4 carries the client's data while a trainer is signed in, and n5 carries no type at all.
      // The page ends at the notifications because of n5. Going back must then reach the clients
      // directly; had n4 led anywhere, its page would lie between the two in the history.
      await shell.tell(PUSH_TAP, { notification: { data: { ...data, notificationId: 'n4' } } })
      await shell.tell(PUSH_TAP, { notification: { data: { notificationId: 'n5' } } })
      await expect(page).toHaveURL(/\/notifications$/)
      await page.goBack()
      await expect(page, 'not led away by what was for somebody else').toHaveURL(/\/clients$/)
    })

    test('what people decide in the system, in the settings and by leaving holds', async ({
      page,
      shell,
      signIn,
    }) => {
      const client = await signIn('client')
      const phone = playPushes(shell, ['denied'])
      await shell.keepSignedIn(client)
      await shell.launch()
      const offer = page.getByRole('alertdialog', { name: 'Включить уведомления?' })
      await offer.getByRole('button', { name: 'Включить' }).click()
      await page.getByRole('link', { name: 'Как включить' }).click()
      await expect(page.getByText('Уведомления запрещены в настройках устройства')).toBeInViewport()
      await expect(page.getByRole('heading', { name: 'Как включить уведомления' })).toBeVisible()

      // Plays a change made in the system settings: no request is sent, so the page learns of it
      // only by checking again. The event on the next line gives it the occasion, as a return to
      // the application would.
      phone.permission = 'granted'
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
      await expect(page.getByText('Подключено', { exact: true })).toBeVisible()
      await page.getByRole('switch', { name: 'Push-уведомления' }).click()
      await expect(toast(page, 'Push-уведомления отключены')).toBeVisible()
      // Read without polling, so the token must be gone by the time the toast is seen.
      expect(shell.callsOf('FirebaseMessaging.deleteToken')).toHaveLength(1)
      // The permission is still 'granted' after this launch. Only the choice made with the switch
      // keeps the device off the list and the banner away.
      await shell.launch()
      await page.getByRole('link', { name: 'Профиль' }).click()
      await expect(banner(page)).toHaveCount(0)
      expect(await readDevices(client)).toEqual([])
    })
  })
}

test('a new trainer is asked for one thing after the other', async ({
  page,
  shell,
  signIn,
  request,
}) => {
  playPushes(shell, ['granted'])
  await shell.keepSignedIn(await signIn('new'))
  // Set after the sign-in and before the launch, so the questions must keep their order even when
  // each answer of the API takes a second longer.
  await request.post('/_control/faults', { data: { path: '/api/*', delayMs: 1000 } })
  await shell.launch()
  await page.getByRole('button', { name: 'Даю согласие' }).click()
  await page.getByRole('button', { name: 'Пропустить', exact: true }).click()
  const offer = page.getByRole('alertdialog', { name: 'Включить уведомления?' })
  await expect(offer).toContainText('Вы узнаете, когда клиент выполнит тренировку')
  expect(await listViolations(page)).toEqual([])
  await offer.getByRole('button', { name: 'Позже' }).click()
  await expect(offer).toBeHidden()
  await expect(banner(page)).toContainText('вы не узнаете о чек-инах')
  expect(await listViolations(page)).toEqual([])
})
