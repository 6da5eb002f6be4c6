/*
 * Puts a text over the limit into the field, in both its single-line and multiline form, and
 * checks that it is kept, explained and held back by `checkTyping` until it is shortened.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import LimitedText from './LimitedText.vue'
import { checkTyping } from './useTypedNumber'

test.each([false, true])(
  'a pasted text stays whole and says that it is too long',
  async (multiline) => {
    const { container } = await render(LimitedText, {
      props: { modelValue: '', longest: 5, multiline, 'aria-label': 'Ответ' },
    })
    const field = page.getByRole('textbox', { name: 'Ответ' })
    // Six letters against a limit of five, so one Backspace later makes it valid.
    await field.fill('привет')
    await expect.element(field).toHaveValue('привет')
    await expect
      .element(field)
      .toHaveAccessibleDescription('Слишком длинный текст: 6 из 5 символов.')
    expect(checkTyping(container)).toBe(false)
    await expect.element(field).toHaveFocus()

    await userEvent.keyboard('{End}{Backspace}')
    await expect.element(field).toBeValid()
    expect(checkTyping(container)).toBe(true)
  },
)
