/*
 * Checks the rules for reminders and notifications directly at the API, without a page. Each test
 * signs in as a client whose data fit the case, changes a setting or a task, and reads it back
 * through another request. The schedules are read by several tests, because they show the next
 * date, the ways a reminder can take and whether notifications are switched off.
 */
import { CheckInFrequency } from '@/domain/checkin'
import type { MyCheckinSchedule } from '@/domain/checkinReminder'
import {
  NotificationType,
  type ActionSnoozeResult,
  type ClientNotificationCenter,
  type ClientNotificationPage,
  type NotificationPreference,
} from '@/domain/notification'

import { readBody, statusOf } from './support/answers'
import { expect } from './support/journey'
import { readPushes, registerDevice } from './support/pushDevice'
import type { Session } from './support/session'
import { test } from './support/signedIn'

const readSchedules = (client: Session) =>
  readBody<MyCheckinSchedule[]>(client.get('my/check-in-schedules'))

/** From 1 for Monday to 7 for Sunday. */
const weekdayOf = (date: string): number => new Date(date).getUTCDay() || 7

test('another day moves the next check-in to it, and nobody sets what does not fit', async ({
  signIn,
}) => {
  const client = await signIn('client')
  const [weekly] = await readSchedules(client)
  const path = `my/check-in-schedules/${weekly?.id}/reminder-settings`
  // Valid for a weekly schedule. Each wrong case below replaces one field of it, so a refusal can
  // only come from that field.
  const settings = { dayOfWeek: 7, dayOfMonth: null, localTime: '07:30', deliveryModeId: 3 }
  // Weekdays run from 1 to 7, so 0 is out of range. A weekly schedule needs a weekday and takes no
  // day of the month, and the last minute of a day is 23:59.
  const wrong = [
    { dayOfWeek: 0 },
    { dayOfWeek: null },
    { dayOfMonth: 3 },
    { localTime: '24:00' },
    { deliveryModeId: 5 },
  ]
  for (const change of wrong) {
    expect(await statusOf(client.put(path, { ...settings, ...change }))).toBe(400)
  }
  // Three different days, so that at least two of the changes really move the date.
  for (const dayOfWeek of [7, 3, 1]) {
    expect(await statusOf(client.put(path, { ...settings, dayOfWeek }))).toBe(204)
    const [moved] = await readSchedules(client)
    expect(moved).toMatchObject({ preferredDayOfWeek: dayOfWeek, reminderTimeLocal: '07:30:00' })
    // getUTCDay gives 0 for Sunday, which weekdayOf turns into 7. A date without a time is read as
    // midnight UTC, so the time zone of the machine can't shift the day.
    expect(weekdayOf(moved?.nextWindowOpensOn ?? '')).toBe(dayOfWeek)
  }
  // The schedule belongs to another client, so for this one it doesn't exist.
  expect(await statusOf((await signIn('dmitry')).put(path, settings))).toBe(404)

  const olga = await signIn('olga')
  const [monthly] = await readSchedules(olga)
  expect(monthly?.frequencyId).toBe(CheckInFrequency.Monthly)
  const monthPath = `my/check-in-schedules/${monthly?.id}/reminder-settings`
  // A monthly schedule is the reverse of a weekly one: the weekday has to be empty and the day of
  // the month set.
  await olga.put(monthPath, { ...settings, dayOfWeek: null, dayOfMonth: 28 })
  expect((await readSchedules(olga))[0]?.nextWindowOpensOn).toMatch(/-28$/)
})

test('a reminder comes at the minute and by the way that was chosen', async ({
  signIn,
  service,
}) => {
  const client = await signIn('dmitry')
  // The device is registered before the schedules are read, as hasPush is expected to be true
  // below.
  await registerDevice(client, '/_push/phone')
  const schedules = await readSchedules(client)
  const daily = schedules.find(({ frequencyId }) => frequencyId === CheckInFrequency.Daily)
  expect(daily).toMatchObject({ isReminderConfigured: false, hasPush: true, hasTelegram: true })
  // The hour and minute with two digits each, such as 09:05, which is the form that localTime
  // takes.
  const now = new Date().toLocaleTimeString('ru', { hour: '2-digit', minute: '2-digit' })
  const settings = { dayOfWeek: null, dayOfMonth: null, localTime: now, deliveryModeId: 3 }
  await client.put(`my/check-in-schedules/${daily?.id}/reminder-settings`, settings)
  for await (const push of readPushes(`${service.origin}/_push/phone`)) {
    expect(push).toMatchObject({ title: 'Пора заполнить чек-ин', notificationTypeId: '12' })
    // The first push is enough. Leaving the loop also ends the reading, which would otherwise go
    // on waiting.
    break
  }
})

test('a task is put off only where something can remind of it', async ({ signIn }) => {
  // Returns the outcome and by how many the open tasks have decreased. For “client” one task goes
  // away, which gives 1; for “grigory” the count stays the same, which gives 0.
  const putOff = async (name: string) => {
    const client = await signIn(name)
    const read = () => readBody<ClientNotificationCenter>(client.get('my/notifications/center'))
    const { actions } = await read()
    const path = `my/notifications/actions/${actions[0]?.id}/snooze`
    const { outcome } = await readBody<ActionSnoozeResult>(client.post(path, { presetId: 2 }))
    return [outcome, actions.length - (await read()).actionCount]
  }
  expect(await putOff('client')).toEqual(['Scheduled', 1])
  expect(await putOff('grigory')).toEqual(['InAppOnly', 0])
})

test('a history of hundreds comes page by page, with what was done and each thing once', async ({
  signIn,
}) => {
  const client = await signIn('dmitry')
  const read = (page: number) =>
    readBody<ClientNotificationPage>(client.get(`my/notifications?page=${page}&pageSize=100`))
  const { totalCount } = await read(1)
  expect(totalCount).toBeGreaterThan(200)
  // A total of 250, for example, makes 3 pages, and index + 1 asks for pages 1 to 3. More than 200
  // entries guarantee at least three.
  const pages = Array.from({ length: Math.ceil(totalCount / 100) }, (_, index) => read(index + 1))
  const items = (await Promise.all(pages)).flatMap((page) => page.items)
  // An entry that came on two pages would make the set smaller than the total, and so would one
  // that was left out.
  expect(new Set(items.map(({ id }) => id)).size).toBe(totalCount)
  const isDone = items.some(({ requiresAction, resolvedOnUtc }) => requiresAction && resolvedOnUtc)
  expect(isDone).toBe(true)
})

test('a kind of news that is switched off stays off', async ({ signIn }) => {
  const client = await signIn('client')
  const path = 'my/notifications/preferences'
  const { CheckInPending, ClientRegistered } = NotificationType
  // The kinds that are switched off at the moment, by their ids.
  const readOff = async () =>
    (await readBody<NotificationPreference[]>(client.get(path)))
      .filter(({ isEnabled }) => !isEnabled)
      .map(({ notificationTypeId }) => notificationTypeId)
  expect(await readOff()).toEqual([])
  await client.put(`${path}/${CheckInPending}`, { isEnabled: false })
  expect(await readOff()).toEqual([CheckInPending])
  // The schedule has to reflect the switch as well, though it is read from another address.
  expect((await readSchedules(client))[0]?.areExternalNotificationsEnabled).toBe(false)
  // Not a kind that this client can set, so it is answered as unknown.
  expect(await statusOf(client.put(`${path}/${ClientRegistered}`, { isEnabled: false }))).toBe(404)
})
