import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { h } from 'vue'

import { TooltipProvider } from '@/ui/tooltip'

import MarkHint from './MarkHint.vue'

test('a hint opens under a pointer that stays, not under one that has only crossed', async () => {
  // The pointer may still be where an earlier test clicked, which is where the first badge appears.
  await render({ render: () => h('p', 'Рядом') })
  await page.getByText('Рядом').hover()
  await render({
    render: () =>
      h(TooltipProvider, () =>
        ['Демо', 'Черновик'].map((text) => h(MarkHint, { text }, () => h('b', text))),
      ),
  })
  const mark = (text: string) => page.getByText(text, { exact: true }).first()
  // The event of a pointer that has already left the element when it is handled.
  mark('Демо').element().parentElement?.dispatchEvent(new PointerEvent('pointerenter'))
  await expect.element(mark('Демо')).toHaveAttribute('data-state')
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(page.getByRole('tooltip').elements()).toEqual([])

  await mark('Черновик').hover()
  await expect.element(page.getByRole('tooltip')).toHaveTextContent('Черновик')
})
