/*
 * Tests form fields as users meet them, in a real browser: measured height and text size, reported
 * edits, the caret, and where a list opens. Some tests bind a field to a ref through a small
 * render function, so that each reported value comes back as a prop; others leave it unbound and
 * watch what it does by itself.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h, ref } from 'vue'

import DatePicker from './DatePicker.vue'
import Input from './Input.vue'
import PasswordInput from './PasswordInput.vue'
import { Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from './select'
import Textarea from './Textarea.vue'

const goalSelect = (size?: 'sm') =>
  h(Select, { defaultValue: 'mass' }, () => [
    h(SelectTrigger, { size }, () => h(SelectValue)),
    h(SelectContent, () => [
      h(SelectItem, { value: 'mass' }, () => 'Набор массы'),
      h(SelectItem, { value: 'cut' }, () => 'Снижение веса'),
    ]),
  ])

test.each([
  { field: 'input', build: () => h(Input), phone: 48, desktop: 40 },
  { field: 'select', build: () => goalSelect(), phone: 48, desktop: 40 },
  { field: 'small select', build: () => goalSelect('sm'), phone: 44, desktop: 32 },
  { field: 'date picker', build: () => h(DatePicker), phone: 48, desktop: 40 },
])('$field is $phone px high on phones, $desktop px on desktops', async (expected) => {
  const { container } = await render({ render: expected.build })
  const field = container.querySelector('.field')
  // The phone width is 390 px and the desktop width 1280 px. Phones need 16px text, as iOS zooms
  // in on a focused field with smaller text.
  for (const [width, height, text] of [
    [390, expected.phone, '16px'],
    [1280, expected.desktop, '14px'],
  ] as const) {
    await page.viewport(width, 800)
    expect(field?.getBoundingClientRect().height).toBe(height)
    expect(field && getComputedStyle(field).fontSize).toBe(text)
  }
})

test.each([Input, Textarea])(
  'an unbound field starts from its default and reports every edit',
  async (field) => {
    const edits = vi.fn<(text: unknown) => void>()
    const { getByRole } = await render(field, {
      props: { defaultValue: 'Анна', 'onUpdate:modelValue': edits },
    })
    const textbox = getByRole('textbox')
    await expect.element(textbox).toHaveValue('Анна')
    await userEvent.type(textbox, '!?')
    await userEvent.clear(textbox)
    // Each key gives one call with the full text so far, and clearing gives one with an empty
    // string.
    expect(edits.mock.calls.flat()).toEqual(['Анна!', 'Анна!?', ''])
    await expect.element(textbox).toHaveValue('')
  },
)

test('a word that a phone keyboard still composes is reported letter by letter', async () => {
  const name = ref('')
  const { getByRole } = await render({
    render: () =>
      h(Input, {
        modelValue: name.value,
        'onUpdate:modelValue': (text) => (name.value = String(text)),
      }),
  })
  const input = getByRole('textbox').element()
  if (!(input instanceof HTMLInputElement)) throw new Error('No input')
  // With Vue's `v-model` alone, input events are ignored from here until the composition ends. No
  // `compositionend` follows, so the text must arrive some other way.
  input.dispatchEvent(new CompositionEvent('compositionstart'))
  input.value = 'Ан'
  // Setting `value` in code fires no event, so one is sent by hand.
  input.dispatchEvent(new InputEvent('input', { isComposing: true, bubbles: true }))
  expect(name.value).toBe('Ан')
})

test('a decimal typed into a bound number field stays as typed', async () => {
  const weight = ref<string | number | null>(null)
  const { getByRole } = await render({
    render: () =>
      h(Input, {
        type: 'number',
        modelValue: weight.value,
        'onUpdate:modelValue': (value) => (weight.value = value ?? null),
      }),
  })
  // "80.0" is still the number 80; if that were written back into the field, the next key would
  // make it 805.
  await userEvent.type(getByRole('spinbutton'), '80.05')
  expect(weight.value).toBe(80.05)
})

test('a textarea grows with its text, also where the browser has no style for it', async () => {
  for (const supported of [true, false]) {
    // Reports the style as unsupported, while `fieldSizing: 'fixed'` turns off the browser's own
    // growth, so only a fallback can make the field grow.
    if (!supported) vi.spyOn(CSS, 'supports').mockReturnValue(false)
    const { getByRole, unmount } = await render(Textarea, {
      props: { style: supported ? {} : { fieldSizing: 'fixed' } },
    })
    const textarea = getByRole('textbox')
    const height = () => textarea.element().getBoundingClientRect().height
    expect(height()).toBeGreaterThanOrEqual(64)
    const before = height()
    await textarea.fill('Разминка\nЖим\nТяга\nПрисед\nЗаминка')
    await expect.poll(height).toBeGreaterThan(before + 20)
    // Equal heights mean that all five lines show without scrolling inside the field.
    expect(textarea.element().scrollHeight).toBe(textarea.element().clientHeight)
    await unmount()
  }
})

test('showing a password keeps the field, its value and the caret', async () => {
  const { getByRole, getByPlaceholder } = await render(PasswordInput, {
    attrs: { placeholder: 'Пароль' },
  })
  const input = getByPlaceholder('Пароль')
  const toggle = getByRole('button', { name: 'Показать пароль' })
  // Two steps left from the end of "жим100" put the caret after "жим1".
  await userEvent.type(input, 'жим100{ArrowLeft}{ArrowLeft}')
  await toggle.click()
  await expect.element(input).toHaveAttribute('type', 'text')
  await expect.element(toggle).toHaveAttribute('aria-pressed', 'true')
  // The key goes to whatever has the focus, so the dash lands there only if focus and caret are
  // back in the field.
  await userEvent.keyboard('-')
  await expect.element(input).toHaveValue('жим1-00')

  await toggle.click()
  await expect.element(input).toHaveAttribute('type', 'password')
  await expect.element(toggle).toHaveAttribute('aria-pressed', 'false')
})

// An empty string is what a bare `disabled` attribute in a template passes on.
test.each([true, ''])(
  'a password field with disabled %o has a disabled toggle',
  async (disabled) => {
    const { getByRole } = await render(PasswordInput, { attrs: { disabled } })
    await expect.element(getByRole('button')).toBeDisabled()
  },
)

test('a selection list opens below its trigger, at least as wide', async () => {
  const { getByRole } = await render({
    render: () => h('div', { class: 'm-6 w-80' }, goalSelect()),
  })
  const trigger = getByRole('combobox')
  const triggerBox = trigger.element().getBoundingClientRect()
  await trigger.click()
  const listBox = () => page.getByRole('listbox').element().getBoundingClientRect()
  // Polled, because the list gets its place only after it has rendered; 4 px is the gap below the
  // trigger.
  await expect.poll(() => listBox().top).toBe(triggerBox.bottom + 4)
  expect(listBox().width).toBe(triggerBox.width)

  await page.getByRole('option', { name: 'Снижение веса' }).click()
  await expect.element(trigger).toHaveTextContent('Снижение веса')
})
