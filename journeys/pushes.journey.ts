/*
 * Follows one check-in between a client and a trainer, who sit in two browser contexts with a push
 * service each. While a page is in view, a push becomes a toast with a button; when the page is
 * hidden or closed, it becomes a notification that is read and tapped through the helpers. The
 * steps build on each other: the id returned by `sendCheckIn` fixes the addresses that each press
 * must lead to, and each stage leaves the pages as the next one needs them.
 */
import type { Page } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'

import { findChromium } from '../tools/chromium.mjs'
import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import {
  findPushWorker,
  hide,
  openPushService,
  readNotifications,
  tapNotification,
} from './support/pushes'
import { Session } from './support/session'
import { signIn } from './support/signIn'

test.use({ serviceWorkers: 'allow', launchOptions: { executablePath: findChromium() } })

const TRAINER = 'trainer@palvano.test'
const CLIENT = 'client@palvano.test'

const toast = (page: Page, title: string) => page.getByRole('listitem').filter({ hasText: title })

/** Sends the open check-in, about which the trainer gets a push. */
async function sendCheckIn(client: Session): Promise<string> {
  const checkIns = await readBody<Checkin[]>(client.get('my/check-ins'))
  const { id = '' } = checkIns.find(({ status }) => status === 'pending') ?? {}
  const { template } = await readBody<Checkin>(client.get(`my/check-ins/${id}`))
  // Answers only the questions of types 4 and 5, each with '5'. A check-in without a template is
  // sent with an empty list.
  const answers = (template?.fields ?? [])
    .filter(({ typeId }) => [4, 5].includes(typeId))
    .map((field) => ({ questionId: field.id, answerText: '5' }))
  const nothing = { measurements: null, photos: null, videos: null }
  await client.post(`my/check-ins/${id}/submit`, { ...nothing, weight: 61.4, answers })
  return id
}

test('trainer and client hear of each other at once, and one press leads there', async ({
  page: client,
  context,
  browser,
  baseURL,
  isMobile,
}) => {
  test.skip(!isMobile, 'pushes take the same way on all screens')
  const permissions = ['notifications']
  await context.grantPermissions(permissions)
  // Cookies and storage belong to a context, so the trainer needs one of their own to be signed in
  // beside the client.
  const office = await browser.newContext({ baseURL, permissions })
  const trainer = await office.newPage()
  await signIn(trainer, TRAINER)
  await signIn(client, CLIENT)
  await Promise.all([trainer, client].map(openPushService))

  const id = await sendCheckIn(await Session.start(context.request, CLIENT))
  await toast(trainer, 'Новый чек-ин').getByRole('button', { name: 'Открыть' }).click()
  await expect(trainer).toHaveURL(new RegExp(`/checkins/${id}$`))
  await trainer.getByRole('button', { name: /^Напишите фидбек/ }).click()
  await trainer.getByLabel('Комментарий').fill('Так держать')
  await trainer.getByRole('button', { name: 'Отправить фидбек' }).click()

  await toast(client, 'Тренер ответил').getByRole('button', { name: 'Открыть' }).click()
  await expect(client).toHaveURL(`/c/checkin/${id}`)
  await expect(client.getByRole('main').getByText('Так держать')).toBeVisible()
  // Both pages were in view, so the toasts took the place of notifications and none may be left in
  // the browser.
  expect(await readNotifications(client)).toEqual([])
  expect(await readNotifications(trainer)).toEqual([])

  // Leaves the check-in, so that its address further down can only come from the tap on the
  // notification.
  await client.goBack()
  await hide(client)
  const feedback = { text: 'Так держать, Анна', mediaUrls: [] }
  // Sent over the API with a different text than before, so the page can't pass by still showing
  // the first feedback.
  await (await Session.start(office.request, TRAINER)).post(`check-ins/${id}/feedback`, feedback)
  await expect
    .poll(() => readNotifications(client))
    .toEqual([{ title: 'Тренер ответил на ваш чек-ин', body: 'Так держать, Анна' }])
  await tapNotification(context)
  await expect(client).toHaveURL(`/c/checkin/${id}`)
  await expect(client.getByRole('main').getByText('Так держать, Анна')).toBeVisible()
  await office.close()

  const elsewhere = await context.newPage()
  // The push is sent through this second page, because the client's own page is closed before it
  // goes out. No page of the client is then left to show a toast.
  const push = await openPushService(elsewhere)
  await client.close()
  await push({ data: { notificationTypeId: '3', recipientTypeId: '2', title: 'План обновлён' } })
  const worker = findPushWorker(context)
  // Given as a string, the code runs in the worker's global scope, where `registration` exists.
  const readTitles = () =>
    worker?.evaluate('registration.getNotifications().then((all) => all.map(({ title }) => title))')
  await expect.poll(readTitles).toEqual(['План обновлён'])
  // Replaced before the tap, so that the worker records the address it would open and the test can
  // read it back.
  await worker?.evaluate('clients.openWindow = async (address) => { globalThis.opened = address }')
  await tapNotification(context)
  // Type 3 for recipient type 2 must lead to the nutrition page. The tap is handled asynchronously
  // in the worker, hence the polling.
  await expect.poll(() => worker?.evaluate('globalThis.opened')).toBe(`${baseURL}/c/nutrition`)
})
