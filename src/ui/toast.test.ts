/*
 * Renders the real toaster and checks how `toast` treats equal texts and success messages. The
 * endless duration makes sure that a message goes only because of what the test does.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import AppToaster from './AppToaster.vue'
import { toast } from './toast'

test('an equal message does not pile up, and comes again once it was pressed away', async () => {
  await render(AppToaster, { props: { duration: Infinity } })
  const messages = page.getByText('Вес записан')
  for (const _ of ['first', 'second', 'third']) toast.success('Вес записан')
  toast.error('Не удалось записать вес')
  // Shown last, so once it is visible the three equal messages have been handled and can be
  // counted.
  await expect.element(page.getByText('Не удалось записать вес')).toBeVisible()
  expect(messages.elements()).toHaveLength(1)

  // The last close button belongs to the older message, the success.
  await userEvent.click(page.getByRole('button', { name: 'Закрыть' }).last())
  await expect.element(messages).not.toBeInTheDocument()
  toast.success('Вес записан')
  await expect.element(messages).toBeVisible()
})

test('a message comes again while an equal one is on its way out', async () => {
  await render(AppToaster, { props: { duration: Infinity } })
  // Returns a function, so that `expect.poll` can look again until the toast has changed its
  // state.
  const find = (isLeaving: boolean) => () =>
    document.querySelector(`[data-removed="${isLeaving}"]`)?.textContent
  // Its own duration overrides the toaster's endless one.
  toast.success('Файл загружен', { duration: 100 })
  await expect.poll(find(true)).toBe('Файл загружен')
  // The text was forgotten when the first toast closed, so this one gets a new id and isn't
  // removed along with it.
  toast.success('Файл загружен')
  await expect.poll(find(true)).toBeUndefined()
  expect(find(false)()).toBe('Файл загружен')
})

test('good news goes when something opens in its place, bad news stays', async () => {
  await render(AppToaster, { props: { duration: Infinity } })
  toast.success('Продукт добавлен')
  toast.error('Не удалось удалить продукт')
  await expect.element(page.getByText('Продукт добавлен')).toBeVisible()
  // Goes by the type of a message, so the error stays although it is just as recent.
  toast.dismissSuccesses()
  await expect.element(page.getByText('Продукт добавлен')).not.toBeInTheDocument()
  await expect.element(page.getByText('Не удалось удалить продукт')).toBeVisible()
})
