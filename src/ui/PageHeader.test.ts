/*
 * Renders the header at a phone and a desktop width and checks that the title stays, while the
 * subtitle depends on both the width and `hideSubtitleOnMobile`.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import PageHeader from './PageHeader.vue'

// Undefined leaves the component's default in force, which hides the subtitle at 390 px; an
// explicit false keeps it visible there.
test.each([
  { width: 390, hideSubtitleOnMobile: undefined, isShown: false },
  { width: 390, hideSubtitleOnMobile: false, isShown: true },
  { width: 1280, hideSubtitleOnMobile: undefined, isShown: true },
])('subtitle at $width px: $isShown', async ({ width, hideSubtitleOnMobile, isShown }) => {
  await page.viewport(width, 800)
  const screen = await render(PageHeader, {
    props: { title: 'Клиенты', subtitle: '24 клиента', hideSubtitleOnMobile },
  })
  await expect.element(screen.getByRole('heading', { level: 1 })).toHaveTextContent('Клиенты')
  const subtitle = expect.element(screen.getByText('24 клиента'))
  await (isShown ? subtitle.toBeVisible() : subtitle.not.toBeVisible())
})
