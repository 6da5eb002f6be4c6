/*
 * Renders the button in a real browser, because the tests measure its laid-out height as well as
 * its attributes. They cover the sizes on both kinds of screen, the busy state and the look of a
 * button on a link.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { h } from 'vue'

import Button from './Button.vue'

// Each row holds the props, the height at a width of 390 px and the height at 1280 px: 'lg' is 48
// px high on the phone and 40 px on the desktop.
test.each([
  [{}, 44, 36],
  [{ size: 'sm' }, 44, 32],
  [{ size: 'lg' }, 48, 40],
  [{ size: 'icon-sm' }, 44, 32],
  [{ variant: 'nb-cta' }, 44, 44],
  [{ variant: 'nb-secondary' }, 44, 36],
  [{ variant: 'nb-chip' }, 44, 36],
  [{ variant: 'nb-chip', size: 'nb-sm' }, 44, 32],
  [{ variant: 'nb-secondary', size: 'nb-md' }, 44, 40],
  [{ variant: 'nb-cta', size: 'nb-lg' }, 44, 44],
] as const)('%o is %i px high on phones and %i px on desktops', async (props, phone, desktop) => {
  const { getByRole } = await render(Button, { props, slots: { default: () => 'ОК' } })
  // Measures anew at each call, since the viewport changes in between.
  const box = () => getByRole('button').element().getBoundingClientRect()
  await page.viewport(390, 844)
  expect(box().height).toBe(phone)
  // Even a label of two letters must leave a target 44 px wide.
  expect(box().width).toBeGreaterThanOrEqual(44)
  await page.viewport(1280, 800)
  expect(box().height).toBe(desktop)
})

test('a busy button cannot be pressed again and says what it is doing', async () => {
  // `disabled` is explicitly false, so it is `loading` alone that blocks the button.
  const { getByRole, rerender } = await render(Button, {
    props: { loading: true, disabled: false, size: 'lg' },
    slots: { default: () => 'Сохранить' },
  })
  const button = getByRole('button')
  await expect.element(button).toBeDisabled()
  await expect.element(button).toHaveAttribute('aria-busy', 'true')
  await expect.element(button).toHaveAccessibleName('Загрузка Сохранить')
  expect(getByRole('status').element().getBoundingClientRect().height).toBe(20)

  // Only the named props change: the button is still loading, its loading text replaces the slot's
  // text and the indicator shrinks from 20 to 16 px.
  await rerender({ loadingText: 'Сохраняем…', size: 'sm' })
  await expect.element(button).toHaveAccessibleName('Загрузка Сохраняем…')
  expect(getByRole('status').element().getBoundingClientRect().height).toBe(16)

  await rerender({ loading: false })
  await expect.element(button).toBeEnabled()
  await expect.element(button).toHaveAccessibleName('Сохранить')
  // The attribute has to be gone, not merely "false".
  await expect.element(button).not.toHaveAttribute('aria-busy')
})

test('a link can look like a button', async () => {
  const { getByRole } = await render(Button, {
    props: { asChild: true, variant: 'nb-cta', loading: true },
    slots: { default: () => h('a', { href: '/t/clients' }, 'Клиенты') },
  })
  const link = getByRole('link', { name: 'Клиенты' })
  await expect.element(link).toHaveAttribute('data-variant', 'nb-cta')
  // A link has no `disabled` attribute, so this is how its state is announced.
  await expect.element(link).toHaveAttribute('aria-disabled', 'true')
  await expect.element(link).toHaveClass('press-lg')
})
