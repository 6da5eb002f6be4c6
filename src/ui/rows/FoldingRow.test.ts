/*
 * Checks that a folding row opens when the address's hash names its anchor, and that folding it
 * hides the field without losing its text.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { h } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import FoldingRow from './FoldingRow.vue'

test('a part is found by each link to it, and keeps what was typed while it is folded', async () => {
  // The route matches every path and renders nothing, so only the hash matters to the row.
  const routes = [{ path: '/:page(.*)*', component: { render: () => '' } }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/page#other')
  await render(FoldingRow, {
    props: { title: 'Расписание', anchor: 'schedule' },
    slots: { default: () => h('input') },
    global: { plugins: [router] },
  })
  const row = page.getByRole('button', { name: 'Расписание' })
  const field = page.getByRole('textbox')
  await expect.element(row).toHaveAttribute('aria-expanded', 'false')
  // Before the first opening the content isn't rendered at all.
  await expect.element(field).not.toBeInTheDocument()

  await router.push('/page#schedule')
  await expect.element(row).toHaveAttribute('aria-expanded', 'true')
  await field.fill('08:30')
  await row.click()
  await expect.element(field).not.toBeInTheDocument()
  await expect.element(row).toHaveFocus()

  // The address is already this one, so the route doesn't change; following the same link again
  // must still unfold the row.
  await router.push('/page#schedule')
  await expect.element(field).toHaveValue('08:30')
})
