/*
 * Opens and closes a dialog three times and checks that the browser can free each panel element.
 * The app stays mounted throughout, so closing alone must release them.
 */
import { expect, test } from 'vitest'
import { cdp } from 'vitest/browser'
import { createApp, h, ref } from 'vue'

import { Dialog, DialogContent, DialogDescription, DialogTitle } from '.'

const findPanel = () => document.querySelector('[role="dialog"]')

test('closed dialogs are not kept in memory', async () => {
  const open = ref(false)
  // `render` records all events with their elements, which would keep these in memory.
  const app = createApp(() =>
    h(Dialog, { open: open.value }, () =>
      h(DialogContent, () => [
        h(DialogTitle, () => 'Правила работы'),
        h(DialogDescription, () => 'Их видит каждый клиент'),
      ]),
    ),
  )
  app.mount(document.body.appendChild(document.createElement('div')))
  const closed: WeakRef<Element>[] = []
  for (let count = 0; count < 3; count += 1) {
    open.value = true
    await expect.poll(() => findPanel() !== null).toBe(true)
    // Weak references don't keep the panels alive themselves. Should a panel be missing, the body
    // takes its place, which is not collected, so the test would fail.
    closed.push(new WeakRef(findPanel() ?? document.body))
    open.value = false
    await expect.poll(() => findPanel() === null).toBe(true)
  }
  await expect
    .poll(async () => {
      // Collection is forced through the DevTools protocol, again on each poll, as references may
      // be dropped a little later.
      await cdp().send('HeapProfiler.collectGarbage')
      return closed.filter((panel) => panel.deref()).length
    })
    .toBe(0)
})
