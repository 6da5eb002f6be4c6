/*
 * Renders the check-ins tab in a browser against a fake service and checks what its rows, buttons
 * and error messages show. The open helper sets up the answers before rendering and makes a new
 * router and query client for each call, so no cached answer passes from one test to the next. The
 * texts for a reminder's outcome are tested directly, without the page.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { afterEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter, type RouteRecordRaw } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import type { Checkin } from '@/domain/checkin'
import { startFakeService } from '@/testing/fakeService'

import ClientCheckinsTab from './ClientCheckinsTab.vue'
import { describeReminderOutcome } from './useReminder'

afterEach(() => void vi.unstubAllGlobals())

const checkin = (id: string, status: string, others: Partial<Checkin> = {}) => ({
  id,
  status,
  dueDate: '2026-04-13',
  isOverdue: false,
  submittedLate: false,
  ...others,
})

/** The fake service's answers, by path or by method and path. */
type Answers = Record<string, unknown>

async function open(answers: Answers): Promise<void> {
  await startFakeService(async ({ method, url }) => {
    const path = new URL(url).pathname.replace('/api/v1.0/', '')
    // An entry with a method wins over one with the path alone; a path without an entry is
    // answered with undefined.
    const answer = answers[`${method} ${path}`] ?? answers[path]
    // A Response body can be read only once, so each request gets a clone. A promise is awaited,
    // which lets a test hold an answer back.
    return answer instanceof Response ? answer.clone() : await answer
  })
  const routes: RouteRecordRaw[] = [
    { path: '/clients/:clientId/checkins/:checkinId', name: 'checkin-review', component: {} },
    { path: '/:any(.*)', component: {} },
  ]
  const router = createRouter({ history: createMemoryHistory(), routes })
  const queryClient = createAppQueryClient()
  await render(ClientCheckinsTab, {
    props: { clientId: 'anna' },
    global: { plugins: [router, [VueQueryPlugin, { queryClient }]] },
  })
}

const row = (text: string) => page.getByRole('listitem').filter({ hasText: text })

// Statuses differ in case, and check-in 1 is both overdue and late: the overdue label wins.
test('each check-in says how it stands, and only those that are due can be asked for', async () => {
  await open({
    'clients/anna': { checkInAssignments: [] },
    'check-in-templates': [],
    'check-ins': [
      checkin('1', 'PENDING', { isOverdue: true, submittedLate: true }),
      checkin('2', 'Submitted', { submittedLate: true }),
      checkin('3', 'Submitted'),
      checkin('4', 'missed'),
      checkin('5', 'Cancelled'),
      checkin('6', 'Reviewed', { submittedLate: true }),
    ],
    'POST notifications/check-ins/1/remind': new Promise(() => undefined),
  })
  await expect.element(row('Просрочен')).toBeVisible()
  for (const label of ['Сдан с опозданием', 'Отправлен', 'Пропущен', 'Cancelled', 'Проверен']) {
    await expect.element(row(label).getByRole('link').first()).toBeVisible()
  }
  // The list is on screen by now, so finding no link means that the overdue row has none.
  expect(row('Просрочен').getByRole('link').elements()).toEqual([])
  await page.getByRole('button', { name: 'Напомнить' }).click()
  // The reminder's answer never arrives, so the button stays in its busy state.
  await expect.element(page.getByRole('button', { name: 'Отправляем' })).toBeDisabled()
  await expect.element(page.getByRole('link', { name: 'создайте шаблон' })).toBeVisible()
})

test('what could not be loaded is not called missing', async () => {
  const failure = new Response(null, { status: 500 })
  await open({ 'clients/anna': {}, 'check-in-templates': failure, 'check-ins': failure })
  const retries = page.getByRole('button', { name: 'Повторить' })
  await vi.waitFor(() => expect(retries.elements()).toHaveLength(2))
  await expect.element(page.getByText('Не удалось загрузить чек-ины')).toBeVisible()
  await expect.element(page.getByText('Не удалось загрузить шаблоны')).toBeVisible()
  // Checked after both errors are visible; before loading has ended, the absence of these texts
  // would prove nothing.
  expect(page.getByText(/Нет чек-инов|Сначала|Нет назначенных/).elements()).toEqual([])
})

const at = '2026-04-13T09:00:00Z'
// Outcomes match by exact case: "cooldown" falls through to the success text. So do channels,
// where "telegram" is described as push.
test.each([
  [{ outcome: 'Cooldown', nextAllowedAtUtc: at }, 'info', /^Повторно можно напомнить 13 апр/],
  [{ outcome: 'Cooldown' }, 'info', /^Напоминание уже отправляли недавно$/],
  [{ outcome: 'InAppOnly' }, 'info', /^Внешний канал не подключён/],
  [{ outcome: 'Scheduled', scheduledForUtc: at }, 'info', /повторим 13 апр/],
  [{ outcome: 'Scheduled' }, 'info', /доставка будет повторена автоматически$/],
  [{ outcome: 'cooldown', channel: 'Telegram' }, 'success', /в Telegram$/],
  [{ outcome: 'Sent', channel: 'telegram' }, 'success', /через push$/],
])('a reminder answered with %j', (answer, kind, text) => {
  expect(describeReminderOutcome(answer)).toEqual({ kind, text: expect.stringMatching(text) })
})
