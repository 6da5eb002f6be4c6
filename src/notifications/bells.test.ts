/*
 * Runs the trainer's and the client's bells in a browser against a fake service. `showBell` mounts
 * a bell with its own router and query client and collects the times up to which it marks news as
 * read. The tests change the service's answers while the bell is on screen, or hold an answer
 * back, to see what people read in between. Several of them guard the same two rules: "none" is
 * not shown while news are on their way, and only what was on screen gets marked.
 */
import { useQuery, VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { userEvent } from 'vitest/browser'
import { defineComponent, h, type Component } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { apiClient, readJson } from '@/core/http'
import { endIdentity } from '@/core/identityChange'
import { createAppQueryClient } from '@/core/queryClient'
import { queryKeys } from '@/core/queryKeys'
import { startFakeService } from '@/testing/fakeService'
import { signInAsTrainer } from '@/testing/fakeSession'
import QueryView from '@/ui/QueryView.vue'
import { toast } from '@/ui/toast'

import ClientNotificationBell from './ClientNotificationBell.vue'
import NotificationBell from './NotificationBell.vue'

/**
 * `answers` maps paths to answers, or is a function that answers each request itself. The map is
 * looked up anew for every request, so a test can change it after mounting, and a promise in it
 * keeps the request waiting until it resolves. Paths that are not listed get an empty object.
 */
async function showBell(
  bell: Component,
  answers: Record<string, unknown> | ((request: Request) => unknown),
  pinia = createPinia(),
) {
  const readUntil: string[] = []
  await startFakeService(async (request) => {
    // Noted before the answer is made, so `readUntil` also contains the tries that the service
    // then fails.
    if (request.method === 'POST') readUntil.push((await request.json()).beforeUtc)
    if (typeof answers === 'function') return answers(request)
    // Leaves the part after the version, such as 'notifications/unread', without the query string.
    const [, path = ''] = new URL(request.url).pathname.split('/api/v1.0/')
    return answers[path] ?? {}
  })
  const queryClient = createAppQueryClient()
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:path(.*)*', component: { render: () => null } }],
  })
  const screen = await render(bell, {
    global: { plugins: [pinia, router, [VueQueryPlugin, { queryClient }]] },
  })
  const button = screen.getByRole('button', { name: 'Уведомления' })
  return { button, queryClient, readUntil, router, screen }
}

const notification = {
  id: '1',
  notificationTypeId: 14,
  notificationTypeName: '',
  title: 'Анна тренировалась',
  body: '',
  createdOnUtc: '2026-04-16T08:00:00Z',
  relatedClientId: 'anna',
}

test('the trainer opens what is new, and all up to the newest on screen counts as read', async () => {
  const { button, readUntil, router, screen } = await showBell(NotificationBell, {
    'notifications/unread/count': 120,
    'notifications/unread': [notification],
  })
  await expect.element(button).toHaveTextContent('99+')
  await button.click()
  await screen.getByText('Анна тренировалась').click()
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/clients/anna/program'))
  // One millisecond after the notification's own time, since the service marks only what was
  // created before the given moment; with the exact time the newest one would stay unread.
  await vi.waitFor(() => expect(readUntil).toEqual(['2026-04-16T08:00:00.001Z']))
})

test.each([
  { who: 'its reader', isKnown: true },
  { who: 'nobody, if the reader is not known', isKnown: false },
])('what was read during an outage is marked by the next page, for $who', async ({ isKnown }) => {
  // Without a known reader `pinia` is undefined, and each `showBell` below creates a store of its
  // own. With one, all three pages share the store of the signed-in trainer.
  const { pinia } = isKnown ? await signInAsTrainer(() => undefined) : {}
  let isDown = true
  const service = ({ url, method }: Request) => {
    if (method === 'POST') return new Response(null, { status: isDown ? 500 : 204 })
    return url.includes('count') ? 1 : [notification]
  }
  const { button, readUntil, screen } = await showBell(NotificationBell, service, pinia)
  await button.click()
  await screen.getByText('Анна тренировалась').click()
  // The try has reached the service and got a 500, so the mark is still owed when the page goes
  // away.
  await vi.waitFor(() => expect(readUntil).toHaveLength(1))
  await screen.unmount()
  endIdentity() // ends the tries, as a reload does

  isDown = false
  const next = await showBell(NotificationBell, service, pinia)
  await expect.element(next.button).toHaveTextContent('1')
  // The next page sends the very same time without anyone opening the bell. For an unknown reader
  // it sends nothing, as the mark could belong to someone else.
  await vi.waitFor(() => expect(next.readUntil).toEqual(isKnown ? readUntil : []))
  await next.screen.unmount()
  const last = await showBell(NotificationBell, service, pinia)
  await expect.element(last.button).toHaveTextContent('1')
  // The second page's request succeeded, so nothing is left to send. The count is awaited first to
  // give the bell time to start.
  expect(last.readUntil).toEqual([])
})

test('a bell with news never begins with "none"', async () => {
  const answers: Record<string, unknown> = {
    'notifications/unread/count': 0,
    'notifications/unread': [],
  }
  const { button, queryClient, screen } = await showBell(NotificationBell, answers)
  const nothing = screen.getByText('Нет новых уведомлений')
  // Opening the bell once puts the empty list into the cache; this old answer is what must not
  // reappear below.
  await button.click()
  await expect.element(nothing).toBeVisible()
  await userEvent.keyboard('{Escape}')

  // Replaced as soon as the promise below is created, since its executor runs at once.
  let arrive: (answer: unknown) => void = () => undefined
  answers['notifications/unread/count'] = 1
  answers['notifications/unread'] = new Promise((resolve) => (arrive = resolve))
  // Only the count is reloaded by the test; the list is held back, so the bell knows that there is
  // one notification but not yet which.
  void queryClient.invalidateQueries({ queryKey: queryKeys.notifications.unreadCount() })
  await expect.element(button).toHaveTextContent('1')
  await button.click()
  await expect.element(screen.getByText('Загрузка уведомлений')).toBeInTheDocument()
  // The cached empty list would contradict the 1 on the button, so the loading text has to take
  // its place.
  await expect.element(nothing).not.toBeInTheDocument()
  arrive([notification])
  await expect.element(screen.getByText('Анна тренировалась')).toBeVisible()
})

test('the client’s bell reloads what its news are about, and nobody reads "none" meanwhile', async () => {
  const path = 'my/notifications/center'
  const center = { actions: [], actionCount: 0, unreadCount: 0, recentNotifications: [] }
  const answers: Record<string, unknown> = { [path]: center, 'my/program': [] }
  // Stands for any page that shows data the news may be about. It has no link to the bell except
  // the shared query client.
  const programs = defineComponent({
    setup() {
      const queryFn = () => readJson<unknown[]>(apiClient.get('my/program'))
      const query = useQuery({ queryKey: queryKeys.my.program(), queryFn })
      const slots = { empty: () => 'Нет программы', default: () => 'Программа' }
      return () => h(QueryView<unknown[]>, { query }, slots)
    },
  })
  const both = { render: () => [h(ClientNotificationBell), h(programs)] }
  const { queryClient, screen } = await showBell(both, answers)
  await expect.element(screen.getByText('Нет программы')).toBeVisible()

  let arrive: (answer: unknown) => void = () => undefined
  answers['my/program'] = new Promise((resolve) => (arrive = resolve))
  const news = { ...notification, notificationTypeId: 1, isRead: false }
  answers[path] = { ...center, unreadCount: 1, recentNotifications: [news] }
  // The test reloads only the notifications. That the program is requested again must follow from
  // the news that arrives with them.
  void queryClient.invalidateQueries({ queryKey: queryKeys.my.notificationCenter() })
  // The program's new answer is still held back here, so the old "none" has to go when the reload
  // starts, not when it ends.
  await expect.element(screen.getByText('Нет программы')).not.toBeInTheDocument()
  arrive([{ id: 'p', status: 'Active' }])
  await expect.element(screen.getByText('Программа', { exact: true })).toBeVisible()
})

test('news of a kind that came after this version is shown under the service’s name for it', async () => {
  // The name comes with the notification itself; the other tests leave it empty.
  const news = { ...notification, notificationTypeId: 99, notificationTypeName: 'Новые фото' }
  const { button, screen } = await showBell(NotificationBell, { 'notifications/unread': [news] })
  await button.click()
  await expect.element(screen.getByText('Анна тренировалась')).toBeVisible()
  await expect.element(screen.getByText('Новые фото')).toBeVisible()
})

test('the client’s bell marks nothing as read that was not on screen', async () => {
  const path = 'my/notifications/center'
  const center = {
    actions: [],
    actionCount: 1,
    unreadCount: 1,
    badgeCount: 2,
    recentNotifications: [{ ...notification, isRead: false }],
  }
  let arrive: (answer: unknown) => void = () => undefined
  // The list does not arrive until the test calls `arrive`, so the bell can be opened before there
  // is anything to read.
  const answers: Record<string, unknown> = { [path]: new Promise((resolve) => (arrive = resolve)) }
  const { button, readUntil, screen } = await showBell(ClientNotificationBell, answers)
  const openAndClose = async (text: string) => {
    await button.click()
    await expect.element(screen.getByText(text)).toBeVisible()
    await userEvent.keyboard('{Escape}')
    await expect.element(screen.getByText(text)).not.toBeInTheDocument()
  }
  await openAndClose('Все уведомления и настройки') // while the list is loading
  arrive(center)
  await expect.element(button).toHaveTextContent('2')
  // The bell was opened and closed before the news came, so it must not count as seen, though the
  // button already shows it.
  expect(readUntil).toEqual([])

  // From here on reloading the list fails. The entry must still be shown from what was loaded
  // before, and marking it must not depend on the reload.
  answers[path] = new Response(null, { status: 400 })
  await openAndClose('Анна тренировалась') // already read
  await vi.waitFor(() => expect(readUntil).toEqual(['2026-04-16T08:00:00.001Z']))

  const news = { ...notification, id: '2', title: 'Тренер ответил', isRead: false }
  answers[path] = { ...center, recentNotifications: [news] }
  await button.click()
  // After the failed reload, opening the bell once more must fetch the list again rather than keep
  // the old one.
  await expect.element(screen.getByText('Тренер ответил')).toBeVisible()
})

test('the client’s bell shows all that is new, however much it is', async () => {
  const news = Array.from({ length: 25 }, (_, index) => ({
    ...notification,
    id: String(index),
    title: `Новость ${index + 1}`,
    isRead: false,
  }))
  const { button, screen } = await showBell(ClientNotificationBell, (request) => {
    // The fake obeys the limit as a real service would. A bell that asked for 20 would get 20 of
    // the 25, and one that sent no limit would get none, as `Number(null)` is 0.
    const limit = Number(new URL(request.url).searchParams.get('limit'))
    const recentNotifications = news.slice(0, limit)
    return { actions: [], actionCount: 0, unreadCount: 25, badgeCount: 25, recentNotifications }
  })
  await button.click()
  // Being in the document is enough, as the last entry of a long list may need scrolling to be
  // seen.
  await expect.element(screen.getByText('Новость 25')).toBeInTheDocument()
})

test('a task that was put off is told as such, though the answer was lost', async () => {
  const success = vi.spyOn(toast, 'success')
  let actions = [
    {
      id: 'weekly',
      title: 'Чек-ин',
      body: '',
      relatedEntityId: '',
      actionUrl: '',
      actionLabel: '',
    },
  ]
  const { button, screen } = await showBell(ClientNotificationBell, ({ url }) => {
    if (!url.includes('/snooze')) {
      return { actions, actionCount: 1, unreadCount: 0, badgeCount: 1, recentNotifications: [] }
    }
    // The task is gone from the list although the answer is a 504: the request was carried out and
    // only its answer was lost. The bell can learn this only by loading the list again.
    actions = []
    return new Response(null, { status: 504 })
  })
  await button.click()
  await screen.getByRole('button', { name: 'Вечером' }).click()
  await vi.waitFor(() => expect(success).toHaveBeenCalledWith('Напомним вечером'))
})
