/*
 * Checks that a `touchmove` on the slider never reaches the document, where a listener takes the
 * place of an open dialog's.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import RangeInput from './RangeInput.vue'

test('an open dialog, which takes all touches of the page, leaves the slider its own', async () => {
  await render(RangeInput, { props: { min: 0, max: 10, modelValue: 5 } })
  const take = vi.fn<(event: Event) => void>()
  document.addEventListener('touchmove', take)
  page
    .getByRole('slider')
    .element()
    .dispatchEvent(new Event('touchmove', { bubbles: true }))
  expect(take).not.toHaveBeenCalled()
  // The document outlives the test, so the listener must be removed by hand.
  document.removeEventListener('touchmove', take)
})
