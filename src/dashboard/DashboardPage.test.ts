/*
 * Runs the whole dashboard page in a browser against a fake service and checks what a trainer sees
 * while answers arrive, fail or come from storage. The handler set up before each test reads
 * `summary`, `checklist` and the other variables anew at every request, so a test steers the
 * service by assigning them, also halfway through. What the first requests should get has to be
 * set before `openPage`, which mounts the page. `requests` collects what was asked, for the test
 * that counts repetitions.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { cleanup } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { markServerDegraded, markServerHealthy } from '@/core/connectivity'
import { keys } from '@/core/keyValues'
import type { OnboardingProgress } from '@/domain/onboarding'
import type { TrainerDashboard } from '@/domain/trainerDashboard'
import { clearKeyValues } from '@/testing/clearKeyValues'
import { startFakeService } from '@/testing/fakeService'

import { createEpisode, openPage, quietMorning } from './dashboard.fixture'
import DashboardPage from './DashboardPage.vue'

/** The service's answer; undefined makes the request fail. */
let summary: TrainerDashboard | undefined
let failure: number
let isDown: boolean
let checklist: Promise<OnboardingProgress> | undefined
let hasDemo: boolean
let requests: string[]

// `summary` is not reset here, so a test has to assign it before opening the page, or it would get
// the previous test's answer. Both storages are emptied because something remembered there could
// show up in the next test.
beforeEach(async () => {
  failure = 500
  isDown = false
  checklist = undefined
  hasDemo = true
  localStorage.clear()
  await clearKeyValues()
  markServerHealthy()
  requests = await startFakeService(({ url }) => {
    if (isDown) return new Response(null, { status: 503 })
    if (url.endsWith('/trainers/me/demo')) {
      return hasDemo ? { status: 'Absent', clientId: null } : new Response(null, { status: 500 })
    }
    if (url.endsWith('/onboarding/progress') && checklist) return checklist
    if (!url.endsWith('/dashboard')) return { items: [], totalCount: 0 }
    return summary ?? new Response(null, { status: failure })
  })
  return () => {
    markServerHealthy()
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

const text = (words: string | RegExp) => page.getByText(words)

test('the cards count what there is, though their lists are shorter', async () => {
  const checkIn = { clientId: 'anna', clientName: 'Анна', dueDate: '2026-04-14' }
  // Five flags for the first client and one for each of the ten others make the 15 new signals
  // expected below; with three flags shown, the first client's row ends in "+2".
  const flags = ['a', 'b', 'c', 'd', 'e'].map((episodeId) => createEpisode({ episodeId }))
  summary = {
    ...quietMorning,
    overview: { ...quietMorning.overview, pendingCheckIns: 12 },
    pendingCheckIns: [{ ...checkIn, checkInId: 'weekly', summaryHint: 'Болит плечо' }],
    pendingCheckInsCount: 12,
    expiringProgramsCount: 3,
    redFlags: Array.from({ length: 11 }, (_, index) => ({
      clientId: `${index}`,
      clientName: `Клиент ${index}`,
      riskTier: 'high',
      flags: index === 0 ? flags : flags.slice(0, 1),
    })),
  }
  await openPage(DashboardPage)
  await expect.element(text('Ждут проверки · 12')).toBeVisible()
  await expect
    .element(page.getByRole('link', { name: 'Показать все 12' }))
    .toHaveAttribute('href', '/notifications')
  await expect.element(page.getByText('3 программы', { exact: true })).toBeVisible()
  await expect.element(text('15 новых · 0 в работе')).toBeVisible()
  await expect.element(page.getByRole('link', { name: '+2 ещё' })).toBeVisible()
  await expect.element(page.getByRole('link', { name: 'Показать всех (11)' })).toBeVisible()
  expect(text('Клиент 10').elements()).toEqual([])
})

test('what stands above the work is there before it, or comes below it', async () => {
  summary = quietMorning
  // A promise runs its executor at once, so `answer` is the real resolver before the page opens,
  // and the test decides when the checklist arrives.
  let answer = (_progress: OnboardingProgress): void => undefined
  checklist = new Promise((resolve) => (answer = resolve))
  const { queryClient } = await openPage(DashboardPage)
  // One request left means that the summary has arrived and the checklist alone is pending; the
  // page must still show its loading state.
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(1))
  await expect.element(page.getByRole('status', { name: 'Загружаем кабинет' })).toBeVisible()
  expect(text('Неактивные клиенты').elements()).toEqual([])
  answer({ steps: [], progressPercent: 30, isCompleted: false })
  await expect.element(text('Неактивные клиенты')).toBeVisible()
  await expect.element(text('Знакомство с Palvano')).toBeVisible()
  const topOf = (words: string) => text(words).element().getBoundingClientRect().top
  expect(topOf('Знакомство с Palvano')).toBeLessThan(topOf('Неактивные клиенты'))

  await cleanup()
  // Now the work is shown while the checklist is still pending, so the late checklist has to
  // appear below it instead of pushing it down.
  checklist = new Promise((resolve) => (answer = resolve))
  await openPage(DashboardPage)
  await expect.element(text('Неактивные клиенты')).toBeVisible()
  answer({ steps: [], progressPercent: 30, isCompleted: false })
  await expect.element(text('Знакомство с Palvano')).toBeVisible()
  expect(topOf('Знакомство с Palvano')).toBeGreaterThan(topOf('Неактивные клиенты'))
})

test('a panel that can not be loaded is not asked for without a pause', async () => {
  summary = quietMorning
  hasDemo = false
  await openPage(DashboardPage)
  // Real time has to pass here: a panel that asked again right after each failure would make far
  // more than three requests in 700 ms.
  await new Promise((resolve) => setTimeout(resolve, 700))
  const asked = requests.filter((request) => request.endsWith('trainers/me/demo'))
  expect(asked.length).toBeLessThan(4)
})

test('the check-ins that wait unfold in place', async () => {
  const pendingCheckIns = Array.from({ length: 8 }, (_, index) => ({
    checkInId: `${index}`,
    clientId: `${index}`,
    clientName: `Клиент ${index}`,
    dueDate: '2026-04-14',
  }))
  const overview = { ...quietMorning.overview, pendingCheckIns: 8 }
  summary = { ...quietMorning, overview, pendingCheckIns, pendingCheckInsCount: 8 }
  await openPage(DashboardPage)
  const clients = page.getByRole('link', { name: /Клиент \d/ })
  await expect.poll(() => clients.elements().length).toBe(6)
  const button = page.getByRole('button', { name: 'Показать все 8' })
  await button.click()
  // Counted from 0, this is the seventh link, the first that was hidden. It takes the focus
  // because the clicked button disappears.
  await expect.element(clients.nth(6)).toHaveFocus()
  expect(clients.elements()).toHaveLength(8)
  await expect.element(button).not.toBeInTheDocument()
})

test.each([
  ['online', 'Не удалось загрузить кабинет'],
  ['offline', 'Нет соединения с интернетом'],
])('%s, a dashboard that is nowhere to be had is no empty one', async (status, title) => {
  summary = undefined
  if (status === 'offline') markServerDegraded()
  await openPage(DashboardPage)
  await expect.element(page.getByRole('alert')).toHaveTextContent(title)
  expect(text(/всё проверено|Здесь появятся (программы|клиенты)/).elements()).toEqual([])

  summary = quietMorning
  if (status === 'offline') markServerHealthy()
  else await page.getByRole('button', { name: 'Повторить' }).click()
  await expect.element(text(/всё проверено/)).toBeVisible()
  await expect.element(text(/Здесь появятся клиенты/)).toBeVisible()
})

test('after a hiccup the dashboard comes by itself, and not only a minute later', async () => {
  summary = undefined
  failure = 503
  await openPage(DashboardPage)
  await expect.element(page.getByRole('alert')).toHaveTextContent('Не удалось загрузить кабинет')
  summary = quietMorning
  // Five seconds are far less than the minute between regular readings, so a pass proves a
  // separate, quicker retry.
  await expect.element(text(/всё проверено/), { timeout: 5000 }).toBeVisible()
})

test('the next morning without a connection shows the last summary, and says so', async () => {
  vi.useFakeTimers({ now: new Date('2026-04-15T20:00:00+03:00'), toFake: ['Date'] })
  const client = { clientId: 'kira', clientName: 'Кира Белова', daysInactive: 9 }
  summary = { ...quietMorning, inactiveClients: [client], inactiveClientsCount: 1 }
  const { unmount } = await openPage(DashboardPage, { scope: 'marina' })
  await expect.element(text('Кира Белова')).toBeVisible()
  // The summary is stored asynchronously, and leaving earlier could lose it. The next `openPage`
  // creates a new query client, so the storage is the one place it can come from.
  await vi.waitFor(async () => expect(await keys()).not.toEqual([]))
  await unmount()

  // The day in the query key is another one now, so yesterday's summary can't simply be found
  // under today's key.
  vi.useFakeTimers({ now: new Date('2026-04-16T07:00:00+03:00'), toFake: ['Date'] })
  isDown = true
  markServerDegraded()
  await openPage(DashboardPage, { scope: 'marina' })
  await expect.element(text('Кира Белова')).toBeVisible()
  await expect.element(text(/^Показаны сохранённые данные/)).toBeVisible()
})
