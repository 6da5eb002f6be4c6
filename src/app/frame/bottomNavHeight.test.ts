/*
 * Mounts two bars in a real browser and checks that the shared height follows the newer one, also
 * when its content shrinks, and ends at 0.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { h } from 'vue'

import { useBottomNavHeight } from '@/ui/bottomNavHeight'

import MobileBottomNav from './MobileBottomNav.vue'

/**
 * Without border and padding, the bar is exactly as high as its content.
 */
const showBar = (height: number) =>
  render(MobileBottomNav, {
    slots: { default: () => h('div', { style: `height: ${height}px` }) },
    attrs: { style: 'border: 0; padding: 0' },
  })

test('what floats above the bar follows the one mounted last', async () => {
  const height = useBottomNavHeight()
  const first = await showBar(80)
  await expect.poll(() => height.value).toBe(80)
  const second = await showBar(120)
  await expect.poll(() => height.value).toBe(120)
  // Removing the older bar must not reset the height that the newer one has set.
  await first.unmount()
  expect(height.value).toBe(120)

  const content = second.container.querySelector<HTMLElement>('nav div div')
  if (content) content.style.height = '100px'
  await expect.poll(() => height.value).toBe(100)
  await second.unmount()
  expect(height.value).toBe(0)
})
