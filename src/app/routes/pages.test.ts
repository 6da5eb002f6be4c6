/*
 * Checks that a page routed through `toRouteRecord` without `stays` is created again when a path
 * parameter names another record, but kept when only the query changes. The test page fixes its
 * text at creation, so the text on the screen tells which instance is shown.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { defineComponent, h } from 'vue'
import { createMemoryHistory, createRouter, RouterView, useRoute } from 'vue-router'

import { toRouteRecord } from './pages'

let made = 0
/** Shows the client for whom it was created and how many instances exist so far. */
const notesPage = defineComponent(() => {
  // Built in setup and not in the render function, so a kept instance can't change its text: "anna
  // 1" after "?page=2" means the first instance stayed, and "boris 2" means a second one was made.
  const text = `${String(useRoute().params.clientId)} ${++made}`
  return () => h('p', text)
})

test('a page is made anew for another record, not for another part of the same', async () => {
  const path = '/clients/:clientId/notes'
  const load = () => Promise.resolve({ default: notesPage })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [toRouteRecord({ path, name: 'notes', load })],
  })
  await router.push('/clients/anna/notes')
  await render(RouterView, { global: { plugins: [router] } })
  await router.push('/clients/anna/notes?page=2')
  await expect.element(page.getByText('anna 1')).toBeVisible()
  await router.push('/clients/boris/notes')
  await expect.element(page.getByText('boris 2')).toBeVisible()
})
