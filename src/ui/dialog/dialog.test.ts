/*
 * Checks how dialogs close, or stay open, when keys, presses, toasts and confirmation questions
 * meet. `dialogWith` builds a small page with these around the panel variant under test, and the
 * shared `open` ref is both the dialog's state and what the tests read back. Presses that must
 * close a dialog are repeated through `vi.waitFor`, because it starts to notice outside presses
 * only shortly after it has opened.
 */
import type { PointerDownOutsideEvent } from 'reka-ui'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, ref } from 'vue'

import { Dialog, DialogContent, DialogDescription, DialogScrollContent, DialogTitle } from '.'
import AppToaster from '../AppToaster.vue'
import { ConfirmDialog, useConfirmDialog } from '../confirm'
import { toast } from '../toast'

const open = ref(true)

/**
 * Opens the dialog as a side effect; a test that starts with a closed one must reset `open`
 * afterwards, before rendering. The 1500 px box makes the content taller than the 800 px window.
 */
function dialogWith(content: typeof DialogContent | typeof DialogScrollContent, attributes = {}) {
  open.value = true
  return defineComponent(() => () => [
    h(ConfirmDialog),
    h(AppToaster, { position: 'top-left' }),
    h(Dialog, { open: open.value, 'onUpdate:open': (value: boolean) => (open.value = value) }, () =>
      h(content, attributes, () => [
        h(DialogTitle, () => 'Правила работы'),
        h(DialogDescription, () => 'Их видит каждый клиент'),
        h('div', { style: 'height: 1500px' }),
      ]),
    ),
  ])
}

const panel = page.getByRole('dialog', { name: 'Правила работы' })

beforeEach(() => page.viewport(1280, 800))

function pressOverlay(offset: { x: number; y: number }) {
  const overlay = document.querySelector('[data-slot="dialog-overlay"]')
  if (!overlay) throw new Error('No overlay')
  return userEvent.click(overlay, { position: offset })
}

test('attributes, classes and events of the caller reach the panel', async () => {
  const escapes: string[] = []
  await render(
    dialogWith(DialogContent, {
      'data-in-app-announcement': '',
      class: 'p-0 sm:max-w-sm',
      onEscapeKeyDown: (event: KeyboardEvent) => {
        escapes.push(event.key)
        // Preventing the event keeps the dialog open, which shows that the caller's listener runs
        // before the decision to close.
        event.preventDefault()
      },
    }),
  )
  await expect.element(panel).toHaveAttribute('data-in-app-announcement')
  // The caller's classes must win over the panel's own: `max-w-sm` is 24rem, which is 384 px at 16
  // px per rem.
  await expect.element(panel).toHaveStyle({ padding: '0px', maxWidth: '384px' })
  await userEvent.keyboard('{Escape}')
  expect(escapes).toEqual(['Escape'])
  expect(open.value).toBe(true)

  await page.getByRole('button', { name: 'Закрыть' }).click()
  await expect.element(panel).not.toBeInTheDocument()
  expect(open.value).toBe(false)
})

test('a press on the scroll bar does not close a long dialog, one beside the panel does', async () => {
  const presses = vi.fn<(event: PointerDownOutsideEvent) => void>()
  await render(dialogWith(DialogScrollContent, { onPointerDownOutside: presses }))
  const overlay = document.querySelector('[data-slot="dialog-overlay"]')
  const press = async (offsetX: number) => {
    const event = new PointerEvent('pointerdown', { bubbles: true, pointerType: 'mouse' })
    // The browser computes `offsetX` and `offsetY` itself and they are read-only, so own
    // properties shadow them on this event.
    Object.defineProperties(event, { offsetX: { value: offsetX }, offsetY: { value: 100 } })
    // Cleared so that only a call for this press ends the wait.
    presses.mockClear()
    await vi.waitFor(() => {
      overlay?.dispatchEvent(event)
      expect(presses).toHaveBeenCalled()
    })
  }
  // `clientWidth` leaves out the scroll bar, so 5 px past it counts as the bar, while 20 px lies
  // beside the panel.
  await press((overlay?.clientWidth ?? 0) + 5)
  expect(open.value).toBe(true)
  await press(20)
  await vi.waitFor(() => expect(open.value).toBe(false))
})

test('a message can be pressed away while a dialog is open', async () => {
  await render(dialogWith(DialogContent))
  toast.error('Не удалось записать вес')
  const message = page.getByText('Не удалось записать вес')
  await expect.element(message).toBeVisible()
  await userEvent.click(document.querySelector('[data-close-button]') ?? document.body)
  await expect.element(message).not.toBeInTheDocument()
  // The press on the toast lay outside the panel, yet must not close it; the overlay press below
  // shows that outside presses do work.
  expect(open.value).toBe(true)

  await vi.waitFor(async () => {
    await pressOverlay({ x: 20, y: 400 })
    expect(open.value).toBe(false)
  })
})

test('a double click on what opens a dialog leaves it open', async () => {
  const dialog = dialogWith(DialogContent)
  open.value = false
  await render(dialog)
  const opener = document.createElement('button')
  opener.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 99px; height: 99px'
  opener.addEventListener('click', () => (open.value = true))
  document.body.append(opener)
  const clickTwice = async () => {
    // Each attempt starts from a closed dialog, since a retry may follow one that left it open.
    open.value = false
    await expect.element(panel).not.toBeInTheDocument()
    await userEvent.click(opener)
    await expect.element(panel).toBeInTheDocument()
    await userEvent.click(opener, { force: true }) // the dialog covers it by now
    expect(open.value).toBe(true)
  }
  await vi.waitFor(clickTwice, { timeout: 15_000 }) // on a busy machine the clicks may come too late for a double click
  opener.remove()
  // Only the double click is ignored: a later single press outside closes the dialog as usual.
  await vi.waitFor(async () => {
    await pressOverlay({ x: 20, y: 400 })
    expect(open.value).toBe(false)
  })
})

test('a question asked from a dialog stands above it and leaves it open', async () => {
  await render(dialogWith(DialogContent))
  await expect.element(panel).toBeVisible()
  const answer = useConfirmDialog().confirm({ title: 'Закрыть без сохранения?' })
  await page.getByRole('button', { name: 'Отмена' }).click()
  await expect(answer).resolves.toBe(false)
  await expect.element(panel).toBeVisible()
  expect(open.value).toBe(true)
})
