/*
 * Checks the notification center: the form for check-in reminders, the warnings about channels,
 * and the history of news. The components run in a browser against a fake service whose answers
 * change during a test, as after a save or an outage. The functions behind the reminder form are
 * also called directly, with variations of one weekly and one monthly schedule.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import type { Component } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import { CheckInFrequency } from '@/domain/checkin'
import type { MyCheckinSchedule } from '@/domain/checkinReminder'
import type { ClientNotification } from '@/domain/notification'
import { startFakeService } from '@/testing/fakeService'

import { describeChannel } from './channelHint'
import NewsHistory from './NewsHistory.vue'
import { describeSchedules, toReminderForm } from './reminderForm'
import ReminderSchedulesRow from './ReminderSchedulesRow.vue'

async function show(component: Component): Promise<void> {
  const routes = [{ path: '/:path(.*)*', component: { render: () => null } }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  const queryClient = createAppQueryClient()
  await render(component, { global: { plugins: [router, [VueQueryPlugin, { queryClient }]] } })
}

const { Weekly, Monthly, Daily } = CheckInFrequency

const weekly: MyCheckinSchedule = {
  id: 'weekly',
  templateName: 'Неделя',
  frequencyId: Weekly,
  frequencyName: '',
  nextWindowOpensOn: '2027-01-03',
  preferredDayOfWeek: null,
  preferredDayOfMonth: null,
  reminderTimeLocal: '07:30:00',
  reminderDeliveryModeId: 1,
  isReminderConfigured: false,
  areExternalNotificationsEnabled: true,
  hasTelegram: false,
  hasPush: false,
}
const monthly = { ...weekly, id: 'monthly', templateName: 'Месяц', frequencyId: Monthly }

test('choices that were not saved outlive the saving of another schedule', async () => {
  // The monthly schedule opens on the 30th, beyond the 28 that the form offers as its last day
  // here.
  const schedules = [weekly, { ...monthly, nextWindowOpensOn: '2027-01-30' }]
  const saved: unknown[] = []
  await startFakeService(async (request) => {
    if (request.method === 'GET') return schedules
    saved.push(await request.json())
    // The next loading returns the monthly schedule as configured. That reload is the moment at
    // which the weekly form could lose its unsaved choice.
    schedules[1] = { ...monthly, isReminderConfigured: true }
    return new Response(null, { status: 204 })
  })
  await show(ReminderSchedulesRow)
  const row = page.getByRole('button', { name: /^Расписание чек-инов/ })
  await row.click()
  const week = page.getByRole('form', { name: 'Неделя' })
  const month = page.getByRole('form', { name: 'Месяц' })
  await week.getByLabelText('День недели').selectOptions('Среда')
  await row.click() // must not fold the row with unsaved changes
  await expect.element(month.getByLabelText('День месяца')).toHaveValue('28')
  await month.getByLabelText('Минуты').selectOptions('45')
  await month.getByRole('button', { name: 'Сохранить' }).click()

  await expect.element(month.getByText('Настройте')).not.toBeInTheDocument()
  const settings = { dayOfWeek: null, dayOfMonth: 28, localTime: '07:45', deliveryModeId: 1 }
  // Exactly one request, for the month alone. Its day is the proposed 28, which nobody selected,
  // and only the minutes of 07:30 were changed.
  expect(saved).toEqual([settings])
  // Wednesday was never sent, so it can only have survived in the form.
  await expect.element(week.getByLabelText('День недели')).toHaveDisplayValue('Среда')
})

// Without a preferred day the date of the next opening decides: 3 January 2027 is a Sunday, so day
// 7 for a week and day 3 for a month. A preferred day comes first, as in the second row, and the
// 30th is lowered to 28.
test.each([
  [{ ...weekly }, 7, 'воскресенье, 07:30'],
  [{ ...weekly, preferredDayOfWeek: 2 }, 2, 'вторник, 07:30'],
  [{ ...monthly }, 3, '3-го числа, 07:30'],
  [{ ...monthly, nextWindowOpensOn: '2027-01-30' }, 28, '28-го числа, 07:30'],
])('a schedule begins with the day on which it opens', (schedule, day, words) => {
  expect(toReminderForm(schedule).day).toBe(day)
  // The words are joined with non-breaking spaces, which would make the comparison fail.
  expect(describeSchedules([schedule]).replaceAll('\u00A0', ' ')).toBe(words)
})

test('people are warned when nothing will come from where they chose', () => {
  const off = { ...weekly, frequencyId: Daily, areExternalNotificationsEnabled: false }
  // One row per channel, with three situations: nothing connected, Telegram connected, and
  // external notifications switched off despite push. Channels 1 and 2 need Telegram, 3 is not
  // helped by it, and 4 never gets a warning.
  const warned = [1, 2, 3, 4].map((channel) => [
    Boolean(describeChannel(channel, weekly).isWarning),
    Boolean(describeChannel(channel, { ...weekly, hasTelegram: true }).isWarning),
    Boolean(describeChannel(channel, { ...off, hasPush: true }).isWarning),
  ])
  expect(warned).toEqual([
    [true, false, true],
    [true, false, true],
    [true, true, true],
    [false, false, false],
  ])
})

test('the history grows page by page, shows nothing twice, and is read once it is in view', async () => {
  // A higher number is older by one minute each, so entry 0 is the newest, created exactly at
  // midnight.
  const toNews = (number: number, changes = {}): ClientNotification => ({
    id: String(number),
    notificationTypeId: 4,
    notificationTypeName: '',
    title: `Ответ ${number}`,
    body: '',
    createdOnUtc: new Date(Date.UTC(2027, 0, 1) - number * 60_000).toISOString(),
    isRead: false,
    requiresAction: false,
    resolvedOnUtc: null,
    ...changes,
  })
  const list = (from: number, to: number) =>
    Array.from({ length: to - from }, (_, index) => toNews(from + index))
  // A new notification came between the requests, so the second page starts with the first one's last entry.
  const pages = [[...list(0, 19), toNews(19, { requiresAction: true })], list(18, 25)]
  let isDown = true
  const marks: string[] = []
  await startFakeService(async (request) => {
    const { pathname, searchParams } = new URL(request.url)
    if (pathname.endsWith('/center')) {
      // The unread count drops to 0 after the first mark, as it would in the service.
      return { actions: [], actionCount: 0, unreadCount: marks.length ? 0 : 9, badgeCount: 9 }
    }
    if (request.method === 'POST') marks.push((await request.json()).beforeUtc)
    const number = Number(searchParams.get('page'))
    if (number === 2 && isDown) return new Response(null, { status: 500 })
    return { items: pages[number - 1], totalCount: 26, page: number }
  })
  await show(NewsHistory)
  const news = page.getByRole('article')
  await expect.poll(() => news.elements()).toHaveLength(19)
  // One millisecond after entry 0, so the mark includes the newest entry and with it all older
  // ones.
  await vi.waitFor(() => expect(marks).toEqual(['2027-01-01T00:00:00.001Z']))

  await page.getByRole('button', { name: 'Загрузить ещё' }).click()
  await expect.element(page.getByText('Не удалось загрузить следующие уведомления')).toBeVisible()
  // A failed page must leave the entries already loaded in place.
  expect(news.elements()).toHaveLength(19)
  isDown = false
  await page.getByRole('button', { name: 'Повторить загрузку' }).click()
  // Entries 0 to 24, each once: 18 comes on both pages, and 19 is shown from the second, where it
  // no longer requires action.
  await expect.poll(() => news.elements()).toHaveLength(25)
  expect(page.getByText('Ответ 18').elements()).toHaveLength(1)
  // The older entries were covered by the first mark, so loading them sends no other.
  expect(marks).toHaveLength(1)
})
