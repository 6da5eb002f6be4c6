/*
 * Runs the component on a fake clock and checks its text after time has passed and after a jump
 * that only a `visibilitychange` event announces.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'

import RelativeTime from './RelativeTime.vue'

afterEach(() => void vi.useRealTimers())

test('the text follows the clock, and is right when the page comes to the front', async () => {
  vi.useFakeTimers({ now: new Date('2026-04-16T10:00:10Z') })
  const { container } = await render(RelativeTime, { props: { at: '2026-04-16T10:00:00Z' } })
  expect(container.textContent).toBe('10 секунд назад')
  // The starting 10 seconds plus 60 make 70, which is shown as one full minute.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(container.textContent).toBe('1 минуту назад')

  vi.setSystemTime(new Date('2026-04-16T13:00:00Z')) // timers stand still in the background
  document.dispatchEvent(new Event('visibilitychange'))
  // Advancing by zero lets pending promises and the new render finish without moving the clock.
  await vi.advanceTimersByTimeAsync(0)
  expect(container.textContent).toBe('3 часа назад')
})
