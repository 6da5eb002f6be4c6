/*
 * Checks that the bar gives way to a closing button while the keyboard covers the page, and
 * returns afterwards. The shared bottom height has to follow: above 60 with the bar, 0 without it.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { h } from 'vue'

import { useBottomNavHeight } from '@/ui/bottomNavHeight'

import WorkoutStickyFooter from './WorkoutStickyFooter.vue'

/**
 * A real keyboard can't be opened here, so a plain event target stands in for the visual viewport;
 * it is in place before the bar is mounted.
 */
const viewport = Object.assign(new EventTarget(), { height: window.innerHeight, offsetTop: 0 })
vi.stubGlobal('visualViewport', viewport)

function coverByKeyboard(pixels: number): void {
  viewport.height = window.innerHeight - pixels
  viewport.dispatchEvent(new Event('resize'))
}

test('while somebody types, the bar makes room for a button that ends it', async () => {
  const height = useBottomNavHeight()
  await render({
    render: () => [
      h('input', { 'aria-label': 'Вес' }),
      h(WorkoutStickyFooter, { 'data-testid': 'bar' }, () => '2/6'),
    ],
  })
  const bar = page.getByTestId('bar')
  const done = page.getByRole('button', { name: 'Готово, скрыть клавиатуру' })
  const field = page.getByLabelText('Вес')
  await expect.element(bar).toBeVisible()
  await vi.waitFor(() => expect(height.value).toBeGreaterThan(60))

  await field.click()
  coverByKeyboard(300)
  await expect.element(bar).not.toBeVisible()
  await vi.waitFor(() => expect(height.value).toBe(0))
  const { bottom } = done.element().getBoundingClientRect()
  expect(bottom).toBeLessThan(window.innerHeight - 300)

  // A capturing listener runs before the button's own handler, so it sees that the press itself
  // left the focus in the field; only the handler then removes it.
  const focusAtClick = vi.fn<(focused: Element | null) => void>()
  done.element().addEventListener('click', () => focusAtClick(document.activeElement), {
    capture: true,
  })
  await done.click()
  expect(focusAtClick).toHaveBeenCalledExactlyOnceWith(field.element())
  expect(document.activeElement).toBe(document.body)
  coverByKeyboard(0)
  await expect.element(bar).toBeVisible()
  await expect.element(done).not.toBeInTheDocument()
})
