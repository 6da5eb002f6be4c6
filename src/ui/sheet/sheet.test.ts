/*
 * Puts a fake `visualViewport` in place of the browser's and measures the sheet's box while the
 * height shrinks, as with an open keyboard, and grows back.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { h } from 'vue'

import { Sheet, SheetContent, SheetDescription, SheetTitle } from '.'

test('a bottom sheet rides above the keyboard and comes back down', async () => {
  // A bare `EventTarget` is enough to carry listeners, while the test sets the height itself.
  const viewport = Object.assign(new EventTarget(), { height: 844, offsetTop: 0 })
  vi.stubGlobal('visualViewport', viewport)
  await page.viewport(390, 844)
  await render(Sheet, {
    props: { open: true },
    slots: {
      default: () =>
        h(SheetContent, { side: 'bottom', class: 'max-h-[85dvh]' }, () => [
          h(SheetTitle, () => 'Заметка'),
          h(SheetDescription, () => 'Её видите только вы'),
          h('input', { 'aria-label': 'Текст' }),
          h('div', { style: 'height: 1500px; flex: none' }),
        ]),
    },
  })
  const box = () => page.getByRole('dialog').element().getBoundingClientRect()
  await vi.waitFor(() => expect(box().bottom).toBe(844))
  // The content is taller than the limit, so the limit decides: 85% of 844 is 717.4 px.
  expect(box().height).toBeCloseTo(844 * 0.85, 0)

  await page.getByLabelText('Текст').click()
  viewport.height = 544
  // Assigning the height notifies nobody, so the event has to be dispatched by hand.
  viewport.dispatchEvent(new Event('resize'))
  await vi.waitFor(() => expect(box().bottom).toBe(544))
  // Only 544 px are left for a sheet of 717.4 px, so it has to shrink to fill them from top to
  // bottom.
  expect(box().top).toBe(0)

  viewport.height = 844
  viewport.dispatchEvent(new Event('resize'))
  await vi.waitFor(() => expect(box().bottom).toBe(844))
  expect(box().height).toBeCloseTo(844 * 0.85, 0)
})
