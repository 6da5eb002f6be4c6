/*
 * Types into the minutes and seconds fields and checks the one number of seconds that the parent
 * receives. The parent passes that number back, so the texts shown after leaving a field come from
 * the full round trip. Null stands for no duration.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h, ref } from 'vue'

import DurationInput from './DurationInput.vue'

const minutes = page.getByLabelText('Минуты')
const seconds = page.getByLabelText('Секунды')

async function show(start: number | null) {
  const duration = ref(start)
  await render(() =>
    h(DurationInput, {
      modelValue: duration.value,
      'onUpdate:modelValue': (value) => (duration.value = value),
    }),
  )
  return duration
}

// Fractions are cut, not rounded: 59.5 shows as 0 and 59.
test.each([
  ['nothing', null, '', ''],
  ['a part of a second', 59.5, '0', '59'],
  ['less than nothing', -5, '0', '0'],
])('shows %s', async (_, value, shownMinutes, shownSeconds) => {
  await show(value)
  await expect.element(minutes).toHaveValue(shownMinutes)
  await expect.element(seconds).toHaveValue(shownSeconds)
})

// Seconds past 59 carry over: 2 × 60 + 75 = 195, shown as 3 and 15. A fraction of minutes replaces
// the seconds, so 1,5 beside 45 gives 90 and not 135. A text with a colon is the whole time in
// either field.
test.each([
  ['75 beside 2 minutes', 120, seconds, '75', 195, '3', '15'],
  ['75 where 15 stood', 135, seconds, '75', 195, '3', '15'],
  ['120 into an empty field', null, seconds, '120', 120, '2', '0'],
  ['less than nothing', 90, seconds, '-5', 60, '1', '0'],
  ['no minutes beside 30 seconds', 90, minutes, '', 30, '0', '30'],
  ['600 into an empty field', null, seconds, '600', 600, '10', '0'],
  ['a minute and a half', 45, minutes, '1,5', 90, '1', '30'],
  ['minutes and seconds at once', 45, minutes, '2:30', 150, '2', '30'],
  ['a full minute at once', 45, minutes, '1:00', 60, '1', '0'],
  ['a whole time beside 2 minutes', 135, seconds, '1:30', 90, '1', '30'],
])('takes %s', async (_, start, field, typed, expected, shownMinutes, shownSeconds) => {
  const duration = await show(start)
  await field.fill('')
  await userEvent.keyboard(`${typed}{End}`)
  // The number must be right before the field is left; the shown texts are checked afterwards.
  expect(duration.value).toBe(expected)
  await userEvent.tab()
  await expect.element(minutes).toHaveValue(shownMinutes)
  await expect.element(seconds).toHaveValue(shownSeconds)
})

test('is empty once both fields are', async () => {
  const duration = await show(45)
  await seconds.fill('')
  await minutes.fill('')
  // Null and not 0, which would be a real duration.
  expect(duration.value).toBeNull()
})
