import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h, ref } from 'vue'

import NumberInput from './NumberInput.vue'

test.each([
  ['62,5', 62.5, '62.5'],
  ['62.', 62, '62'],
  ['abc', null, ''],
  ['', null, ''],
  ['1200', 1200, '1200'],
])('what was typed as "%s" is %s', async (typed, expected, shown) => {
  const value = ref<number | null>(7)
  await render(() =>
    h(NumberInput, {
      modelValue: value.value,
      'onUpdate:modelValue': (next) => (value.value = next),
      max: 100,
    }),
  )
  const field = page.getByRole('spinbutton')
  await field.click()
  await userEvent.keyboard(`{Control>}a{/Control}{Delete}${typed}`)
  expect(value.value).toBe(expected)
  await userEvent.tab()
  await expect.element(field).toHaveValue(shown)
})

test('the arrow keys stay within the range', async () => {
  const value = ref<number | null>(9.5)
  await render(() =>
    h(NumberInput, {
      modelValue: value.value,
      'onUpdate:modelValue': (next) => (value.value = next),
      min: 1,
      max: 10,
      step: 0.5,
    }),
  )
  await page.getByRole('spinbutton').click()
  await userEvent.keyboard('{ArrowUp}{ArrowUp}')
  expect(value.value).toBe(10)
  await expect.element(page.getByRole('spinbutton')).toHaveValue('10')
})
