/*
 * Keeps one window open while the viewport crosses the 1024px limit in both directions, and checks
 * its shape, its position and that the entered text survives.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { h } from 'vue'

import ResponsiveModal from './ResponsiveModal.vue'

test('an open window turns from a dialog into a bottom sheet and back with the width', async () => {
  await page.viewport(1024, 800)
  const { emitted } = await render(ResponsiveModal, {
    props: { modelValue: true, ariaTitle: 'Выберите тренировку', ariaDescription: 'На сегодня' },
    slots: {
      // The block of 1500px that can't shrink makes the content taller than the viewport, so the
      // panel's own limits decide its height.
      default: () => [
        h('input', { 'aria-label': 'Заметка' }),
        h('div', { style: 'height: 1500px; flex: none' }, 'Низ: присед'),
      ],
    },
  })
  const panel = page.getByRole('dialog', { name: 'Выберите тренировку' })
  const box = () => panel.element().getBoundingClientRect()
  await expect.element(panel).toHaveAttribute('data-slot', 'dialog-content')
  // Of the 800px height, 16px stay free above and below, hence 784. Retrying gives the panel time
  // to reach its final place.
  await vi.waitFor(() => expect(box()).toMatchObject({ top: 16, bottom: 784, width: 512 }))

  await page.getByLabelText('Заметка').fill('Болит колено')
  await page.viewport(1023, 800)
  await expect.element(panel).toHaveAttribute('data-side', 'bottom')
  await vi.waitFor(() => expect(box()).toMatchObject({ top: 120, bottom: 800, width: 1023 }))

  await page.viewport(1024, 800)
  await expect.element(panel).toHaveAttribute('data-slot', 'dialog-content')
  // The typed text lives only in the DOM element, so it would be lost if the switch created the
  // field anew.
  await expect.element(page.getByLabelText('Заметка')).toHaveValue('Болит колено')
  await expect.element(page.getByLabelText('Заметка')).toHaveFocus()
  // Changing the shape must not be reported as closing.
  expect(emitted('update:modelValue')).toBeUndefined()
})
