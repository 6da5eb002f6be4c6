/*
 * Checks that the card's count is drawn from its current props after a rerender, not from the
 * first ones.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import InactiveClientsCard from './InactiveClientsCard.vue'

test('the count follows the names', async () => {
  // The router needs a `client-overview` route for links by that name; the card is merely a filler
  // component here, as nothing navigates.
  const routes = [{ path: '/:clientId', name: 'client-overview', component: InactiveClientsCard }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  const client = (clientId: string) => ({ clientId, clientName: clientId, daysInactive: 9 })
  const clients = ['Анна', 'Илья', 'Вера'].map(client)
  const card = await render(InactiveClientsCard, {
    props: { clients, count: 3 },
    global: { plugins: [router] },
  })
  await expect.element(card.getByText('3 клиента')).toBeVisible()
  await card.rerender({ clients: clients.slice(1), count: 2 })
  await expect.element(card.getByText('2 клиента')).toBeVisible()
})
