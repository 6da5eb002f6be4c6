/*
 * Checks the scroll speed near the edges of the visible band, and how that band is measured in a
 * real layout.
 */
import { expect, test } from 'vitest'

import { findScrollContainer, findScrollStep, measureVisibleBand } from './edgeScroll'

test.each([
  ['far above the band', 10, -14],
  ['just inside its top', 130, -9],
  ['in the middle', 400, 0],
  ['near its bottom', 750, 5],
  ['below it', 900, 14],
])('%s', (_, y, step) => {
  // At 130 the pointer is 42 px inside the zone that ends at 172: 42 / 72 * 14 is 8.2, rounded up
  // to 9. At 10 the speed is capped at 14.
  expect(findScrollStep(y, { top: 100, bottom: 800 })).toBe(step)
})

test('what lies over the end of a page is no place to scroll at', () => {
  document.body.innerHTML = `
    <main style="position: fixed; inset: 50px 0 0; overflow-y: auto">
      <ul style="overflow-y: auto"><li style="height: 3000px">Творог</li></ul>
    </main>
    <footer style="position: fixed; inset: auto 0 0; height: 56px"></footer>`
  const entry = document.querySelector('li')
  const page = entry && findScrollContainer(entry)
  // The list is passed over: it is as high as its content, so it has nothing to scroll.
  expect(page?.tagName).toBe('MAIN')
  const { top, bottom } = measureVisibleBand(page ?? document.body, 100)
  expect(top).toBe(50)
  // The bar is probed in steps of 8 px, so the result may exceed its height by less than one step.
  expect(innerHeight - bottom).toBeGreaterThanOrEqual(56)
  expect(innerHeight - bottom).toBeLessThan(56 + 8)
})
