/*
 * Checks a trainer's account over the API, without opening a page: notifications, profile and
 * branding, password, Telegram, consents, the demo client and search. The `signIn` fixture yields
 * a session for a named account, and the tests change something through it and read it back, often
 * from another endpoint. Short closures such as `list`, `status` and `granted` ask the service
 * again at each call, so the same question can be put before and after a change.
 */
import { expect } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'
import type { ClientPage } from '@/domain/client'
import type { ConsentPolicy, ConsentRecord } from '@/domain/consent'
import type { TrainerNotificationPage } from '@/domain/notification'
import type { GlobalSearchAnswer } from '@/domain/search'
import type { TrainerBranding, TrainerProfile } from '@/domain/trainer'

import { findClient, readBody, statusOf } from './support/answers'
import { Session } from './support/session'
import { test } from './support/signedIn'
import { uploadFile } from './support/uploadFile'

test('notifications are filtered, and read up to an instant', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const list = (query: string) =>
    readBody<TrainerNotificationPage>(trainer.get(`notifications?pageSize=100&${query}`))
  const unread = await list('statusId=1')
  // The separate counter must agree with the filtered list. totalCount is compared, as the items
  // are limited to one page of 100.
  expect(await readBody(trainer.get('notifications/unread/count'))).toBe(unread.totalCount)
  const kinds = (await list('notificationTypeIds=5&notificationTypeIds=8')).items
  // Repeating the parameter asks for either kind. Comparing sets shows that no other kind slips in
  // and also that both occur.
  expect(new Set(kinds.map(({ notificationTypeId }) => notificationTypeId))).toEqual(
    new Set([5, 8]),
  )

  const [latest] = unread.items
  const sameInstant = unread.items.filter((item) => item.createdOnUtc === latest?.createdOnUtc)
  await trainer.post('notifications/mark-as-read', { beforeUtc: latest?.createdOnUtc })
  // The bound is exclusive: what was created at that very instant stays unread. Of three unread
  // ones from 10:00, 10:00 and 09:00, the two from 10:00 would remain.
  expect((await list('statusId=1')).items).toEqual(sameInstant)
})

test('a trainer changes name, look and password', async ({ signIn, playwright, baseURL }) => {
  const trainer = await signIn('trainer2')
  // The spaces around the first name are sent on purpose; the service is expected to store it
  // trimmed.
  await trainer.put('trainers/me/profile', { firstName: ' Тимур ', lastName: 'Алиев-Юн' })
  expect(await readBody<TrainerProfile>(trainer.get('trainers/me'))).toMatchObject({
    firstName: 'Тимур',
    lastName: 'Алиев-Юн',
  })

  const logoKey = await uploadFile(trainer, 'logo')
  const [first, second] = [
    await uploadFile(trainer, 'photo-guide-image'),
    await uploadFile(trainer, 'photo-guide-image'),
  ]
  const look = { logoKey, primaryColor: '#0a7', welcomeMessage: null }
  const photoGuide = {
    instructions: null,
    referenceImages: [
      { key: second, order: 1 },
      { key: first, order: 0 },
    ],
    videoKey: null,
  }
  // Differs from the accepted request below in the colour alone, so the 400 can be put down to the
  // further style declaration in it.
  const unsafe = { ...look, primaryColor: 'red;background:url(//x)', photoGuide }
  expect(await statusOf(trainer.put('trainers/me/branding', unsafe))).toBe(400)
  await trainer.put('trainers/me/branding', { ...look, photoGuide })
  const branding = await readBody<TrainerBranding>(trainer.get('trainers/me/branding'))
  expect(branding.logoUrl).toContain(logoKey)
  expect(branding.photoGuide?.referenceImages.map(({ key }) => key)).toEqual([first, second])

  const change = (currentPassword: string) =>
    trainer.put('trainers/me/password', { currentPassword, newPassword: 'новый-пароль' })
  const refusal = await change('wrong')
  expect([refusal.status(), (await refusal.json()).errors[0].description]).toEqual([
    400,
    'Текущий пароль указан неверно',
  ])
  expect(await statusOf(change('palvano-demo'))).toBe(204)
  // A new context carries no cookies of the session above, so this start depends on signing in
  // anew, which must fail after the change of password. Contexts made by hand have to be disposed
  // of by hand.
  const context = await playwright.request.newContext({ baseURL })
  await expect(Session.start(context, 'trainer2@palvano.test')).rejects.toThrow()
  await context.dispose()
})

// `as const` keeps the account names as literal types instead of plain strings. Trainer and client
// go through the same steps under different path prefixes.
for (const [account, person] of [
  ['trainer2', 'trainers/me'],
  ['client', 'my'],
] as const) {
  test(`Telegram is connected by opening the link: ${account}`, async ({ signIn, request }) => {
    const session = await signIn(account)
    const status = () => readBody(session.get(`${person}/telegram/status`))
    // Disconnecting first makes the test independent of the state the account starts in.
    await session.post(`${person}/telegram/disconnect`)
    const { deepLinkUrl } = await readBody<{ deepLinkUrl: string }>(
      session.post(`${person}/telegram/connect`),
    )
    // Asking for the link does not connect yet; opening it does.
    expect(await status()).toEqual({ isConnected: false })
    expect((await request.get(deepLinkUrl)).status()).toBe(200)
    expect(await status()).toEqual({ isConnected: true })
    await session.post(`${person}/telegram/disconnect`)
    expect(await status()).toEqual({ isConnected: false })
  })
}

test('a new trainer consents to the text of now and gets a demo client', async ({ signIn }) => {
  const trainer = await signIn('new')
  await trainer.post('trainers/register-self')
  const demo = () => readBody<{ status: string; clientId: string }>(trainer.get('trainers/me/demo'))
  expect(await demo()).toEqual({ status: 'Seeding', clientId: null })

  const { trainerGeneral } = await readBody<ConsentPolicy>(trainer.get('public/consent-policy'))
  const grant = (consentTextHash: string) =>
    trainer.post('trainers/me/consents/grant', {
      consentType: 'general_pd',
      policyVersion: trainerGeneral.version,
      consentTextHash,
    })
  const granted = async () =>
    (await readBody<ConsentRecord[]>(trainer.get('trainers/me/consents'))).map(
      ({ isGranted }) => isGranted,
    )
  // Consent counts for the text that was shown: an outdated hash is refused with 409 and leaves
  // both records as they were.
  expect(await statusOf(grant('of an older text'))).toBe(409)
  expect(await granted()).toEqual([false, false])
  await grant(trainerGeneral.textHash)
  expect(await granted()).toEqual([true, false])
  await trainer.post('trainers/me/consents/revoke', { consentType: 'general_pd' })
  expect(await granted()).toEqual([false, false])

  // The demo client is created in the background, and its id is null until then, so the id must be
  // read after this wait.
  await expect.poll(async () => (await demo()).status).toBe('Ready')
  const { clientId } = await demo()
  const history = await readBody<Checkin[]>(trainer.get(`check-ins?clientId=${clientId}`))
  expect(history.length).toBeGreaterThan(4)
  await trainer.post('trainers/me/demo/recreate')
  // Recreating replaces the demo client: the former id is gone, and the total is still 1.
  expect(await statusOf(trainer.get(`clients/${clientId}`))).toBe(404)
  expect((await readBody<ClientPage>(trainer.get('clients'))).totalCount).toBe(1)
})

test('one search finds people, programs, exercises and settings', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const search = async (text: string) => {
    const path = `search?limit=5&q=${encodeURIComponent(text)}`
    const { categories } = await readBody<GlobalSearchAnswer>(trainer.get(path))
    return Object.fromEntries(categories.map(({ category, items }) => [category, items]))
  }
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  // Small letters and a plain "е" must find the surname written with a capital and "ё".
  const byName = await search('ковалева')
  expect(byName.clients).toEqual([{ id: clientId, title: 'Анна Ковалёва', subtitle: 'Активный' }])
  expect(byName.assignedPrograms?.[0]).toMatchObject({ meta: { clientId } })
  // Five is the limit passed in the query, so this is a full page of hits and not their total.
  expect((await search('присед')).exercises).toHaveLength(5)
  expect((await search('первые шаги')).programTemplates).toHaveLength(1)
  expect((await search('пароль')).navigation).toMatchObject([
    { title: 'Профиль', meta: { route: '/settings?section=profile' } },
  ])
  // A single letter is too short for a search: no category comes back, not even an empty one.
  expect(await search('а')).toEqual({})
})
