/*
 * Tests the keyboard module as it works in a native shell, where a plugin reports the keyboard and
 * nothing is measured. A fake plugin collects the listeners, and the test calls them to open and
 * close the keyboard.
 */
import { expect, test, vi } from 'vitest'

import { type NativeKeyboard, provideNativeKeyboard } from '@/core/nativeKeyboard'

import {
  dismissSoftKeyboard,
  installKeyboardScrollIntoView,
  useKeyboardInset,
  useKeyboardOpen,
} from './keyboard'

// vitest hoists this mock above the imports, so the keyboard module already sees a native
// platform.
vi.mock('@/core/platform', () => ({ isNative: () => true }))

test('in a native shell its plugin tells about the keyboard and hides it', async () => {
  const listeners = new Map<string, (info: { keyboardHeight: number }) => void>()
  const keyboard = {
    async addListener(event: string, listener: (info: { keyboardHeight: number }) => void) {
      listeners.set(event, listener)
      return { remove: async () => undefined }
    },
    hide: vi.fn<NativeKeyboard['hide']>(),
  } satisfies NativeKeyboard
  provideNativeKeyboard(keyboard)

  const open = useKeyboardOpen()
  // Four listeners are expected: before and after showing, and before and after hiding.
  await vi.waitFor(() => expect(listeners.size).toBe(4))
  expect(open.value).toBe(false)
  listeners.get('keyboardWillShow')?.({ keyboardHeight: 300 })
  await vi.waitFor(() => expect(open.value).toBe(true))
  listeners.get('keyboardWillHide')?.({ keyboardHeight: 0 })
  // Closing takes effect only after the delay of 250 ms, so the test has to wait for it.
  await vi.waitFor(() => expect(open.value).toBe(false))

  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  // A text field has the focus, yet the inset stays 0 and the CSS property is never set.
  expect(useKeyboardInset().keyboardInset.value).toBe(0)
  expect(document.documentElement.style.getPropertyValue('--keyboard-inset')).toBe('')
  await dismissSoftKeyboard()
  expect(document.activeElement).toBe(document.body)
  expect(keyboard.hide).toHaveBeenCalledOnce()

  // A plugin that fails to hide the keyboard must not make the call reject.
  keyboard.hide.mockRejectedValue(new Error('No keyboard'))
  await expect(dismissSoftKeyboard()).resolves.toBeUndefined()
})

test('the field in use stays in view when the web view shrinks', async () => {
  const field = document.body.appendChild(document.createElement('textarea'))
  const scroll = vi.spyOn(field, 'scrollIntoView')
  field.focus()
  installKeyboardScrollIntoView()
  // This first scroll comes from the observer's initial report; it is cleared so that the next
  // check counts only the shrinking.
  await vi.waitFor(() => expect(scroll).toHaveBeenCalledWith({ block: 'nearest' }))
  scroll.mockClear()
  document.documentElement.style.height = '300px'
  await vi.waitFor(() => expect(scroll).toHaveBeenCalledOnce())
})
