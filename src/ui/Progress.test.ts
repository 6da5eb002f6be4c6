/*
 * Renders the bar and measures the painted fill, so that missing, excessive and scaled values are
 * checked by what people see.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'

import Progress from './Progress.vue'

test.each([
  [{}, 0],
  [{ modelValue: 64 }, 64],
  [{ modelValue: 100 }, 100],
  [{ modelValue: 130 }, 100],
  [{ modelValue: 3, max: 4 }, 75],
])('%j fills the track to %d %%', async (props, percent) => {
  const screen = await render(Progress, { props: { ...props, style: 'width: 200px' } })
  const track = screen.getByRole('progressbar').element()
  const indicator = track.querySelector('[data-slot="progress-indicator"]')
  const filled =
    (indicator?.getBoundingClientRect().right ?? 0) - track.getBoundingClientRect().left
  // The track is 200px wide, so half the filled pixels is the percentage: 3 of 4 fills 150px,
  // which gives 75.
  expect(Math.round(filled / 2)).toBe(percent)
})
