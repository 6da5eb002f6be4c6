/*
 * Mounts the composable in an empty page behind a router with in-memory history, while a fake
 * service answers through `answer`. The tests check which section an address opens, how the
 * service or the platform can withhold one, and what opening a section does to the address. A
 * changed answer or a platform stub has to be in place before `open`, which mounts the page.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { defineComponent } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import { startFakeService } from '@/testing/fakeService'

import { useCurrentSection } from './useCurrentSection'

let answer: () => unknown

beforeEach(async () => {
  answer = () => ({ enabled: true, completesWithinHours: 24 })
  // Looks up `answer` at each request, so a test can replace it after the service has started.
  await startFakeService(() => answer())
  return () => vi.unstubAllGlobals()
})

async function open(address: string) {
  const opened: ReturnType<typeof useCurrentSection>[] = []
  const Page = defineComponent(() => {
    opened.push(useCurrentSection())
    return () => null
  })
  const routes = [{ path: '/settings', component: Page }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  // Done before rendering, so that RouterView finds the page's route at once.
  await router.push(address)
  const queryClient = createAppQueryClient()
  await render(RouterView, {
    global: { plugins: [createPinia(), router, [VueQueryPlugin, { queryClient }]] },
  })
  const [section] = opened
  if (!section) throw new Error('The page was not opened')
  return { router, section }
}

// A repeated parameter reaches the route as an array, which equals no id, so the first section
// opens just as for an unknown name.
test.each([
  ['/settings', 'profile'],
  ['/settings?section=consents', 'consents'],
  ['/settings?section=consents&section=poses', 'profile'],
  ['/settings?section=theme', 'profile'],
  ['/settings?section=account', 'account'],
])('%s opens "%s"', async (address, id) => {
  const { section } = await open(address)
  expect(section.current.value?.id).toBe(id)
})

test('where accounts can not be deleted, there is no such section', async () => {
  answer = () => ({ enabled: false, completesWithinHours: 24 })
  const { section } = await open('/settings?section=account')
  // Has to wait: until the answer arrives, the section is offered because the address names it.
  await vi.waitFor(() => expect(section.current.value?.id).toBe('profile'))
})

test('the native application does not offer itself', async () => {
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  const { section } = await open('/settings?section=about')
  expect(section.current.value?.id).toBe('profile')
  expect(section.sections.value.map(({ id }) => id)).not.toContain('about')
})

test('a section takes the place of the one before, and leaves the rest of the address', async () => {
  const { router, section } = await open('/settings?from=search#top')
  await section.open('poses')
  expect(router.currentRoute.value.query).toEqual({ from: 'search', section: 'poses' })
  // The entry was replaced rather than added, so there is no earlier section to go back to.
  router.back()
  expect(section.current.value?.id).toBe('poses')
})
