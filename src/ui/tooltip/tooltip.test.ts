/*
 * Hovers a trigger in a real browser and gives the tooltip less time than the default delay would
 * need.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { h } from 'vue'

import { Tooltip, TooltipContent, TooltipProvider, TooltipTrigger } from '.'

test('opens at once on hover', async () => {
  await render({
    render: () =>
      h(TooltipProvider, () =>
        h(Tooltip, () => [
          h(TooltipTrigger, () => 'Вес'),
          h(TooltipContent, () => 'Среднее за 7 записей'),
        ]),
      ),
  })
  // The trigger renders as a button named by its slot text, which is how it is found.
  await page.getByRole('button', { name: 'Вес' }).hover()
  // The library's default delay is 700 ms.
  await expect.element(page.getByRole('tooltip'), { timeout: 600 }).toBeInTheDocument()
})
