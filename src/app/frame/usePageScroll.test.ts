/*
 * Drives `usePageScroll` with a real router and a scrollable area 400 pixels high. The first test
 * leaves a list at 1200, opens a client and goes back; the second changes tabs and then the
 * client. Both navigate in the test page itself, so they put its address back at the end.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { defineComponent, h, nextTick, ref, useTemplateRef } from 'vue'
import { createRouter, createWebHistory, RouterView } from 'vue-router'

import { useKeptFocus } from '@/ui/useKeptFocus'

import { usePageScroll } from './usePageScroll'

test('a new page begins at its top, and the way back leads to where the last one was left', async () => {
  const address = location.pathname + location.search
  const createTall = () =>
    defineComponent(() => {
      // At 500 pixels the page can scroll by 100 at most, so the way back to 1200 succeeds only
      // after it has grown, which takes repeated attempts.
      const height = ref(500) // the rest is drawn later
      setTimeout(() => (height.value = 3000), 100)
      return () => h('div', { style: { height: `${height.value}px` } }, h('button', 'Открыть'))
    })
  const router = createRouter({
    history: createWebHistory(),
    routes: ['/clients', '/clients/:id'].map((path) => ({ path, component: createTall() })),
  })
  // Navigates before rendering, since `usePageScroll` reads the number of the history entry during
  // setup.
  await router.push('/clients')
  const area = defineComponent(() => {
    const area = useTemplateRef<HTMLElement>('area')
    usePageScroll(area)
    useKeptFocus(area)
    return () =>
      h('main', { ref: 'area', tabindex: -1, style: 'height: 400px; overflow: auto' }, [
        h(RouterView),
      ])
  })
  const screen = await render(area, { global: { plugins: [router] } })
  const main = screen.getByRole('main').element()

  // Until the page has grown, the browser cuts 1200 down to what is possible, so the assignment is
  // repeated too.
  await vi.waitFor(() => {
    main.scrollTop = 1200
    expect(main.scrollTop).toBe(1200)
  })
  // Only the query differs, so this is still the same page and the position stays.
  await router.push('/clients?page=2')
  expect(main.scrollTop).toBe(1200)
  // The focused button goes away with its page, after which the focus is expected on the area.
  // `preventScroll` keeps the position at 1200.
  screen.getByRole('button').element().focus({ preventScroll: true })
  // A large page's first frame comes late.
  vi.spyOn(window, 'requestAnimationFrame').mockImplementationOnce((show) =>
    window.setTimeout(show, 50),
  )
  await router.push('/clients/anna')
  await vi.waitFor(() => expect(main.scrollTop).toBe(0))
  expect(document.activeElement).toBe(main)
  // The position was stored under this history entry when the client was opened.
  router.back()
  await vi.waitFor(() => expect(main.scrollTop).toBe(1200))
  history.replaceState(null, '', address)
})

test('another tab of the same page leaves the way to its tabs in view', async () => {
  const address = location.pathname + location.search
  const tall = { render: () => h('div', { style: 'height: 3000px' }) }
  const children = ['overview', 'program'].map((path) => ({ path, component: tall }))
  // The tabs have to be the third level, below the area and the card: a change counts as one of
  // tabs only if more than two records match and the second stays the same.
  const card = { path: 'clients/:id', component: RouterView, children }
  const area = defineComponent(() => {
    usePageScroll(useTemplateRef<HTMLElement>('area'))
    return () =>
      h('main', { ref: 'area', tabindex: -1, style: 'height: 400px; overflow: auto' }, [
        h(RouterView),
      ])
  })
  const router = createRouter({
    history: createWebHistory(),
    routes: [{ path: '/', component: area, children: [card] }],
  })
  await router.push('/clients/anna/overview')
  const screen = await render(RouterView, { global: { plugins: [router] } })
  const main = screen.getByRole('main').element()

  main.scrollTop = 300
  await router.push('/clients/anna/program')
  await nextTick()
  expect(main.scrollTop).toBe(300)
  // The tab is the same, but `id` changes from `anna` to `boris`, so this counts as a new page and
  // starts at the top.
  await router.push('/clients/boris/program')
  await vi.waitFor(() => expect(main.scrollTop).toBe(0))
  history.replaceState(null, '', address)
})
