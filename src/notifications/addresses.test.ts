/*
 * Checks that an address from a notification cannot lead off the site, on both ways it is
 * followed: by the push worker, which opens a window, and by the link on the client's card.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { runPushWorker } from '@/testing/runPushWorker'

import ClientNotificationActionCard from './ClientNotificationActionCard.vue'

const { origin } = location

// Each row has the address received, the path the worker opens and the link's `href`. The last two
// differ on purpose: for a foreign host the worker falls back to the start page, while the card
// keeps the path.
test.each([
  ['/c/training?day=2', '/c/training?day=2', '/c/training?day=2'],
  ['/.//evil.example/x', '//evil.example/x', '/'],
  ['//evil.example/c/training', '/', '/c/training'],
  ['https://evil.example/c/training', '/', '/c/training'],
])('%s leads to no other domain', async (actionUrl, opened, linked) => {
  const openWindow = vi.fn<(address: string) => void>()
  const { openPath } = await runPushWorker({ clients: { openWindow } })
  await openPath(actionUrl)
  // In the second row the path itself begins with two slashes; only with the origin in front does
  // it stay on this host.
  expect(openWindow).toHaveBeenCalledExactlyOnceWith(origin + opened)

  const routes = [{ path: '/:path(.*)*', component: { render: () => null } }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  const notification = {
    id: '1',
    title: 'Чек-ин',
    body: '',
    relatedEntityId: null,
    actionUrl,
    actionLabel: null,
  }
  const { container } = await render(ClientNotificationActionCard, {
    props: { notification },
    global: { plugins: [router] },
  })
  expect(container.querySelector('a')?.getAttribute('href')).toBe(linked)
})
