/*
 * Mounts the legal page in a real browser behind a router with in-memory history, and checks which
 * document an address shows, which section is scrolled to and how wide the page gets.
 * `scrollIntoView` is replaced by a spy, so the tests see which element was asked to scroll while
 * nothing moves.
 */
import { beforeEach, expect, test, vi, type MockInstance } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import LegalDocumentPage from './LegalDocumentPage.vue'

let scrollIntoView: MockInstance<Element['scrollIntoView']>

beforeEach(() => {
  scrollIntoView = vi.spyOn(Element.prototype, 'scrollIntoView').mockImplementation(() => undefined)
})

async function open(path: string) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/privacy', component: LegalDocumentPage, meta: { legalDoc: 'privacy' } },
      { path: '/dpa', component: LegalDocumentPage, meta: { legalDoc: 'dpa' } },
      { path: '/:page(.*)*', component: LegalDocumentPage },
    ],
  })
  // Navigating before the render lets the page mount with its route and hash already in place.
  await router.push(path)
  // The heading beside the router view has an id but lies outside the document, so a hash that
  // names it must not scroll.
  await render(
    { template: '<RouterView /><h2 id="чужой">Снаружи</h2>' },
    { global: { plugins: [router] } },
  )
  return router
}

const title = page.getByRole('heading', { level: 1 })

test('each address has its document, an unknown one the offer', async () => {
  // The routes share one component, which the router can reuse, so the title has to follow the
  // route and not just the first mount.
  const router = await open('/dpa')
  await expect.element(title).toHaveTextContent('(DPA)')
  await router.push('/privacy')
  await expect.element(title).toHaveTextContent('ПОЛИТИКА ОБРАБОТКИ ПЕРСОНАЛЬНЫХ ДАННЫХ')
  await router.push('/')
  await expect.element(title).toHaveTextContent('ДОГОВОР-ОФЕРТА')
  expect(scrollIntoView).not.toHaveBeenCalled()
})

test('the section that the address names comes to the top, anything else stays', async () => {
  const router = await open(`/privacy#${encodeURIComponent('14-порядок-внесения-изменений')}`)
  await vi.waitFor(() => expect(scrollIntoView).toHaveBeenCalledOnce())
  expect(scrollIntoView.mock.contexts[0]).toHaveTextContent('14. ПОРЯДОК ВНЕСЕНИЯ ИЗМЕНЕНИЙ')

  // In turn: a broken percent sequence that `decodeURIComponent` rejects, an id outside the
  // document, and an id that doesn't exist.
  for (const hash of ['#%D0%', '#чужой', '#нет-такого']) {
    await router.push(`/privacy${hash}`)
    // A call that should not happen cannot be waited for, so each address gets 50 ms in which a
    // wrong scroll would show.
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
  expect(scrollIntoView).toHaveBeenCalledOnce()
  await router.push('/privacy#13-ответственность')
  await vi.waitFor(() => expect(scrollIntoView).toHaveBeenCalledTimes(2))
  expect(scrollIntoView.mock.contexts[1]).toHaveTextContent('13. ОТВЕТСТВЕННОСТЬ')
})

test('a wide table does not widen a phone’s page', async () => {
  await page.viewport(390, 800)
  await open('/privacy')
  await expect.element(title).toBeVisible()
  // A table that sticks out would push the scroll width above the 390 pixels of the viewport.
  expect(document.documentElement.scrollWidth).toBe(390)
})
