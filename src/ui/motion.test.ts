/*
 * Checks that a motion-safe width transition runs normally and is left out when reduced motion is
 * preferred, which is emulated through the browser's debugging protocol.
 */
import { afterEach, expect, test } from 'vitest'
import { cdp } from 'vitest/browser'

const prefer = (value: string) =>
  cdp().send('Emulation.setEmulatedMedia', {
    features: [{ name: 'prefers-reduced-motion', value }],
  })

afterEach(() => prefer(''))

test.each([
  ['no-preference', 1],
  ['reduce', 0],
])('with %s, a panel that slides has %i animations', async (preference, count) => {
  await prefer(preference)
  const panel = document.createElement('div')
  panel.className = 'duration-200 motion-safe:transition-[width]'
  document.body.append(panel)
  panel.style.width = '10px'
  // Asking for the animations also applies pending styles, so 10px becomes the width from which
  // the next change starts.
  expect(panel.getAnimations()).toEqual([])
  panel.style.width = '90px'
  expect(panel.getAnimations()).toHaveLength(count)
  panel.remove()
})
