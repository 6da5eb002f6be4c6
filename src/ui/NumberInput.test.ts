/*
 * Follows what is typed into a number field to three places: the number the parent receives, the
 * text left in the field and the verdict of `checkTyping` on the container. Null stands for a
 * missing or unreadable number, and unreadable text stays visible to be corrected. Numbers set
 * from outside go by other rules than typed ones, which several tests pin down.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h, ref } from 'vue'

import FormField from './FormField.vue'
import NumberInput from './NumberInput.vue'
import { checkTyping } from './useTypedNumber'

// Each row holds the typed text, the number and the text after leaving the field. Comma and dot
// both work as the decimal sign, and a final dot or the unit is dropped. 1200 passes although
// `max` is 100, so typing isn't clamped.
test.each([
  ['62,5', 62.5, '62,5'],
  ['62.', 62, '62'],
  ['80 кг', 80, '80'],
  ['abc', null, 'abc'],
  ['', null, ''],
  ['1200', 1200, '1200'],
])('what was typed as "%s" is %s', async (typed, expected, shown) => {
  // Starts with a number, so that null in the rows 'abc' and '' must have come from the field.
  const value = ref<number | null>(7)
  await render(() =>
    h(NumberInput, {
      modelValue: value.value,
      'onUpdate:modelValue': (next) => (value.value = next),
      max: 100,
      unit: 'кг',
    }),
  )
  const field = page.getByRole('spinbutton')
  await field.click()
  // Real key presses, so the field also meets unfinished texts such as '62,' on the way to '62,5'.
  await userEvent.keyboard(`{Control>}a{/Control}{Delete}${typed}`)
  expect(value.value).toBe(expected)
  await userEvent.tab()
  await expect.element(field).toHaveValue(shown)
})

// '1.700' may mean 1700 or 1.7, so the field reports no number instead of guessing.
test.each(['1.700', '1,7', '12.000'])('"%s" is no whole number, and stays', async (typed) => {
  const value = ref<number | null>(null)
  const { container } = await render(() =>
    h('form', [
      h(
        FormField,
        { label: 'Калории', error: value.value === null ? 'Укажите калории' : undefined },
        {
          // The slot's `field` is spread first, so the props written below it take precedence.
          default: ({ field }: { field: object }) =>
            h(NumberInput, {
              ...field,
              modelValue: value.value,
              'onUpdate:modelValue': (next) => (value.value = next),
              isWhole: true,
            }),
        },
      ),
    ]),
  )
  const field = page.getByLabelText('Калории')
  await expect.element(field).toHaveAccessibleDescription('Укажите калории')
  await field.click()
  await userEvent.keyboard(typed)
  // The value is still null and the form's own error is still passed, but the complaint about the
  // typed text takes its place.
  await expect.element(field).toHaveAccessibleDescription('Введите целое число без точки и запятой')
  await userEvent.tab()
  await expect.element(field).toHaveValue(typed)
  expect(value.value).toBeNull()
  expect(checkTyping(container)).toBe(false)

  // Tab had left the field, but the failed check focused it again, so the keys land there. A space
  // between thousands is accepted: '1 700' gives 1700.
  await userEvent.keyboard('{Control>}a{/Control}1 700')
  await userEvent.tab()
  expect(value.value).toBe(1700)
  expect(checkTyping(container)).toBe(true)
})

test('a number that is set by a button replaces a wrong text', async () => {
  const props: { modelValue: number | null; isWhole: boolean } = { modelValue: null, isWhole: true }
  const { rerender } = await render(NumberInput, { props })
  const field = page.getByRole('spinbutton')
  await field.fill('1.700')
  await userEvent.tab()
  // Neither the wrong text nor the rule for whole numbers holds back a number from outside.
  await rerender({ modelValue: 1552.5 })
  await expect.element(field).toHaveValue('1552,5')
  await expect.element(field).toBeValid()
})

test('a number that is set by a slider replaces the one that is being typed', async () => {
  const value = ref<number | null>(100)
  await render(() =>
    h(NumberInput, {
      modelValue: value.value,
      'onUpdate:modelValue': (next) => (value.value = next),
    }),
  )
  const field = page.getByRole('spinbutton')
  await field.fill('7,')
  await expect.element(field).toHaveValue('7,')
  // Changed by the parent while the field has focus and an unfinished '7,' in it: the new number
  // wins and focus stays.
  value.value = 260
  await expect.element(field).toHaveValue('260')
  await expect.element(field).toHaveFocus()
})

// `isWhole` judges what is typed, not a number that was passed in.
test('a calculated fraction stays in a field for whole numbers', async () => {
  const { container } = await render(NumberInput, { props: { modelValue: 1552.5, isWhole: true } })
  await expect.element(page.getByRole('spinbutton')).toHaveValue('1552,5')
  expect(checkTyping(container)).toBe(true)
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
  // The first press goes from 9.5 to 10; the second would give 10.5 and is held at `max`.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}')
  expect(value.value).toBe(10)
  await expect.element(page.getByRole('spinbutton')).toHaveValue('10')
})

test('a form is not sent with what can not be read, and the field says so', async () => {
  const value = ref<number | null>(8)
  const { container } = await render(() =>
    h('form', [
      h(NumberInput, {
        modelValue: value.value,
        'onUpdate:modelValue': (next) => (value.value = next),
      }),
      h('button', 'Сохранить'),
    ]),
  )
  const field = page.getByRole('spinbutton')
  expect(checkTyping(container)).toBe(true)

  await field.fill('6-8')
  await userEvent.tab()
  await expect.element(field).toBeInvalid()
  expect(checkTyping(container)).toBe(false)
  // The failed check brings focus back to the field that Tab had left.
  await expect.element(field).toHaveFocus()
  await expect.element(field).toHaveAccessibleDescription('Введите число')

  // Relies on that focus, with the caret at the end: '6-8' becomes '6-' and then '6'.
  await userEvent.keyboard('{Backspace}{Backspace}')
  await expect.element(field).toBeValid()
  expect(checkTyping(container)).toBe(true)
  expect(value.value).toBe(6)
})
