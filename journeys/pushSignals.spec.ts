/*
 * Checks over the API which push signals reach a registered device, with no page involved. A
 * client registers an address at the service itself, orders or cancels rest timers under the
 * registration id it gets back, and `readPushes` yields what arrives there. That a signal doesn't
 * come is shown by a later one: whatever was wrongly sent would have been read before it.
 */
import { expect } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'

import { readBody, statusOf } from './support/answers'
import { readPushes, registerDevice } from './support/pushDevice'
import type { Session } from './support/session'
import { test } from './support/signedIn'

/**
 * The timer runs out a second after the order, which keeps the wait short. `signal` is spread
 * last, so a test can replace the defaults as well as name device and revision.
 */
const order = (person: Session, timer: string, signal: object) =>
  person.put(`notifications/rest-timers/${timer}`, {
    endsOnUtc: new Date(Date.now() + 1000).toISOString(),
    returnPath: '/c/workout/1/2',
    requestedDurationSeconds: 5,
    ...signal,
  })

const cancel = (person: Session, timer: string, revision: number, device: string) =>
  person.delete(
    `notifications/rest-timers/${timer}?revision=${revision}&pushRegistrationId=${device}`,
  )

/** The signals that a device receives, up to the `last` one. */
async function listen(address: string, last: string): Promise<string[]> {
  const heard: string[] = []
  for await (const { timerId, revision } of readPushes(address)) {
    heard.push(`${timerId} ${revision}`)
    // Leaving the loop here is what ends the waiting, so `last` must be a timer that is really
    // signalled.
    if (timerId === last) break
  }
  return heard
}

test('of a timer the latest word counts, in whatever order it comes', async ({
  signIn,
  service,
}) => {
  const client = await signIn('client')
  const { registrationId: device } = await registerDevice(client, '/_push/phone')
  // Not awaited yet: the listening runs beside the orders below, and its result is collected at
  // the end.
  const heard = listen(`${service.origin}/_push/phone`, 'last')

  const send = (timer: string, revision: number) =>
    order(client, timer, { pushRegistrationId: device, revision })
  await send('changed', 2)
  // Revision 1 comes after 2 and is outdated, both as an order and as a cancellation, so the only
  // signal is `changed 2`.
  await send('changed', 1)
  await cancel(client, 'changed', 1, device)
  await send('skipped', 3)
  // A cancellation with the revision of its order wins: 3 against 3 gives no signal.
  await cancel(client, 'skipped', 3, device)
  // Here the cancellation arrives before its order. Revision 4 has to be remembered, so that the
  // order with 4 no longer starts anything.
  await cancel(client, 'overtaken', 4, device)
  await send('overtaken', 4)
  await send('last', 5)
  expect(await heard).toEqual(['changed 2', 'last 5'])
  // Registering the same address again gives the same id, along with the highest revision sent for
  // the device across its timers, here 5.
  expect(await registerDevice(client, '/_push/phone')).toEqual({
    registrationId: device,
    restTimerRevision: 5,
  })
})

test('nobody orders signals for devices or timers of others', async ({ signIn }) => {
  const [client, other] = [await signIn('client'), await signIn('client2')]
  const { registrationId: device } = await registerDevice(client, '/_push/phone')
  const signal = { pushRegistrationId: device, revision: 1 }
  expect(await statusOf(order(client, 'mine', signal))).toBe(204)
  expect(await statusOf(order(other, 'theirs', signal))).toBe(403)
  expect(await statusOf(cancel(other, 'mine', 1, device))).toBe(403)

  // The same address now belongs to the other client. The first client's registration id is then
  // unknown (404), where a device of someone else gave 403. Revision 2 is newer than the stored 1,
  // so age can't be the reason.
  await registerDevice(other, '/_push/phone')
  expect(await statusOf(order(client, 'mine', { ...signal, revision: 2 }))).toBe(404)
})

test('whoever is told of something hears of it on their device, unless that kind is off', async ({
  signIn,
  service,
}) => {
  const [trainer, client] = [await signIn('trainer'), await signIn('client')]
  await registerDevice(client, '/_push/phone')
  // Switches one kind of notification off before anything happens. The feedback below still
  // succeeds with 204, but must not be pushed.
  await client.put('my/notifications/preferences/4', { isEnabled: false })

  const checkIns = await readBody<Checkin[]>(client.get('my/check-ins'))
  const find = (status: string) => checkIns.find((checkIn) => checkIn.status === status)?.id
  const feedback = { text: 'Так держать', mediaUrls: [] }
  expect(await statusOf(trainer.post(`check-ins/${find('reviewed')}/feedback`, feedback))).toBe(204)
  await trainer.post(`notifications/check-ins/${find('pending')}/remind`)
  // Only the first push is looked at. The feedback was given before the reminder, so a push about
  // it would come first and fail the comparison.
  for await (const push of readPushes(`${service.origin}/_push/phone`)) {
    expect(push).toMatchObject({
      notificationTypeId: '12',
      recipientTypeId: '2',
      relatedEntityId: find('pending'),
      title: 'Тренер ждёт ваш чек-ин',
    })
    break
  }
})
