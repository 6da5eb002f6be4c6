import { VueQueryPlugin } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { userEvent } from 'vitest/browser'
import type { Component } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import { startFakeService } from '@/testing/fakeService'

import ClientNotificationBell from './ClientNotificationBell.vue'
import NotificationBell from './NotificationBell.vue'

async function showBell(bell: Component, answers: Record<string, unknown>) {
  const readUntil: string[] = []
  await startFakeService(async (request) => {
    if (request.method === 'POST') readUntil.push((await request.json()).beforeUtc)
    const [, path = ''] = new URL(request.url).pathname.split('/api/v1.0/')
    return answers[path] ?? {}
  })
  const queryClient = createAppQueryClient()
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:path(.*)*', component: { render: () => null } }],
  })
  const screen = await render(bell, {
    global: { plugins: [router, [VueQueryPlugin, { queryClient }]] },
  })
  return { button: screen.getByRole('button', { name: 'Уведомления' }), readUntil, router, screen }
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

test('the trainer opens what is new, and only what was there on opening counts as read', async () => {
  const { button, readUntil, router, screen } = await showBell(NotificationBell, {
    'notifications/unread/count': 120,
    'notifications/unread': [notification],
  })
  await expect.element(button).toHaveTextContent('99+')
  const before = new Date().toISOString()
  await button.click()
  const after = new Date().toISOString()
  await screen.getByText('Анна тренировалась').click()
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/clients/anna/program'))
  await vi.waitFor(() => expect(readUntil).toHaveLength(1))
  expect(readUntil[0] && readUntil[0] >= before && readUntil[0] <= after).toBe(true)
})

test('news of a kind that came after this version is shown under the service’s name for it', async () => {
  const news = { ...notification, notificationTypeId: 99, notificationTypeName: 'Новые фото' }
  const { button, screen } = await showBell(NotificationBell, { 'notifications/unread': [news] })
  await button.click()
  await expect.element(screen.getByText('Анна тренировалась')).toBeVisible()
  await expect.element(screen.getByText('Новые фото')).toBeVisible()
})

test.each([
  [0, 0],
  [2, 1],
])('with %i unread news the client’s bell reports %i times on closing', async (unread, times) => {
  const center = {
    actions: [],
    actionCount: 1,
    unreadCount: unread,
    badgeCount: 1 + unread,
    recentNotifications: [],
  }
  const { button, readUntil, screen } = await showBell(ClientNotificationBell, {
    'my/notifications/center': center,
  })
  await expect.element(button).toHaveTextContent(String(1 + unread))
  await button.click()
  await expect.element(screen.getByText('Всё спокойно')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(screen.getByText('Всё спокойно')).not.toBeInTheDocument()
  await vi.waitFor(() => expect(readUntil).toHaveLength(times))
})

test('what has come since the list was read is shown on opening, and else stays unread', async () => {
  const path = 'my/notifications/center'
  const center = {
    actions: [],
    actionCount: 0,
    unreadCount: 1,
    badgeCount: 1,
    recentNotifications: [{ ...notification, isRead: false }],
  }
  const answers: Record<string, unknown> = { [path]: center }
  const { button, readUntil, screen } = await showBell(ClientNotificationBell, answers)
  await expect.element(button).toHaveTextContent('1')
  const readAt = new Date().toISOString()

  answers[path] = new Response(null, { status: 400 })
  await button.click()
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(readUntil).toHaveLength(1))
  expect(readUntil[0] && readUntil[0] <= readAt).toBe(true)

  const answer = { ...notification, id: '2', title: 'Тренер ответил', isRead: false }
  answers[path] = { ...center, recentNotifications: [answer] }
  await button.click()
  await expect.element(screen.getByText('Тренер ответил')).toBeVisible()
})
