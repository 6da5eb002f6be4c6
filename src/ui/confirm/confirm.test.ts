/*
 * Exercises the confirmation dialog in a real browser. Each test gets a freshly mounted
 * ConfirmDialog, asks through `confirm`, and checks the promise's answer and what is left on the
 * page. Since the question lives in module state, the composable called here, outside any
 * component, drives the same dialog as one called inside a component. The last cases check how
 * announcements are told from other dialogs.
 */
import { beforeEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h } from 'vue'

import { ConfirmDialog, useConfirmDialog } from '.'
import { hasForeignOpenDialog, useDialogArbitration } from '../dialogArbitration'

const { confirm } = useConfirmDialog()
const { userDialogOpen } = useDialogArbitration()
const press = (name: string) => page.getByRole('button', { name }).click()

beforeEach(async () => {
  await page.viewport(1280, 800)
  await render(ConfirmDialog)
})

test.each([
  ['Подтвердить', true, () => press('Подтвердить')],
  ['Отмена', false, () => press('Отмена')],
  ['Escape', false, () => userEvent.keyboard('{Escape}')],
])('%s answers %s', async (_, confirmed, answer) => {
  // An explicit undefined must still give the default label, which the first case then presses;
  // spreading the options over defaults would leave the button without text.
  const asked = confirm({ title: 'Завершить тренировку?', confirmText: undefined })
  const dialog = page.getByRole('alertdialog', { name: 'Завершить тренировку?' })
  await expect.element(dialog).toBeVisible()
  await expect.element(dialog).not.toHaveAttribute('aria-describedby')
  expect(userDialogOpen.value).toBe(true)
  expect(hasForeignOpenDialog()).toBe(true)

  await answer()
  await expect(asked).resolves.toBe(confirmed)
  await expect.element(dialog).not.toBeInTheDocument()
  expect(userDialogOpen.value).toBe(false)
})

test('a question that replaces another one answers it with no', async () => {
  // Both are asked without waiting in between, so the second call itself settles the first promise
  // with false.
  const first = confirm({ title: 'Удалить видео?' })
  const second = confirm({ title: 'Удалить чек-ин?', description: 'Фото тоже будут удалены.' })
  await expect(first).resolves.toBe(false)
  await expect
    .element(page.getByRole('alertdialog', { name: 'Удалить чек-ин?' }))
    .toHaveAccessibleDescription('Фото тоже будут удалены.')
  await press('Подтвердить')
  await expect(second).resolves.toBe(true)
})

test('a question ends with the page that asked it, as no', async () => {
  let answered: Promise<boolean> | undefined
  const asking = await render(
    defineComponent(() => {
      // Asked during setup, so the question is tied to this component's scope and ends with it.
      answered = useConfirmDialog().confirm({ title: 'Удалить упражнение?' })
      return () => h('main')
    }),
  )
  const dialog = page.getByRole('alertdialog')
  await expect.element(dialog).toBeVisible()
  await asking.unmount()
  await expect(answered).resolves.toBe(false)
  await expect.element(dialog).not.toBeInTheDocument()
})

test('a press beside the question leaves it open; only the action warns', async () => {
  const asked = confirm({ title: 'Удалить видео?', confirmText: 'Удалить', variant: 'destructive' })
  const action = page.getByRole('button', { name: 'Удалить' })
  await expect.element(action).toHaveClass('bg-error')
  await expect.element(page.getByRole('button', { name: 'Отмена' })).toHaveClass('bg-card')
  const overlay = document.querySelector('[data-slot="alert-dialog-overlay"]')
  // Near the overlay's corner, away from the dialog. Had this press answered the question, the
  // promise below would give false.
  await userEvent.click(overlay ?? document.body, { position: { x: 10, y: 10 } })
  await action.click()
  await expect(asked).resolves.toBe(true)
})

test.each([
  ['<div role="dialog"></div>', true],
  ['<div role="dialog" data-in-app-announcement></div>', false],
  ['<div data-in-app-announcement><div role="dialog"></div></div>', false],
])('an announcement waits for %s: %s', (html, foreign) => {
  // The attribute counts on the dialog itself as well as on an ancestor, because `closest` starts
  // at the element.
  const host = document.body.appendChild(document.createElement('div'))
  host.innerHTML = html
  expect(hasForeignOpenDialog()).toBe(foreign)
  host.remove()
})
