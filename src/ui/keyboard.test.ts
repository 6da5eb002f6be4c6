/*
 * Tests the keyboard module as it works in a browser, with a fake visualViewport whose size the
 * tests set themselves. Focusing an element and dispatching a resize leads to a new inset, from
 * which the open state follows. The module keeps its state between tests, so each one starts by
 * bringing the inset back to 0.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'

import { isEditableTextField, useKeyboardInset, useKeyboardOpen } from './keyboard'

const viewport = Object.assign(new EventTarget(), { height: 800, offsetTop: 0 })
// The stub must be in place before useKeyboardInset runs, which reads the viewport and attaches
// its listeners just once.
vi.stubGlobal('visualViewport', viewport)
const { keyboardInset } = useKeyboardInset()

function element(html: string): HTMLElement {
  document.body.innerHTML = html
  const created = document.body.firstElementChild
  if (!(created instanceof HTMLElement)) throw new Error('No element')
  return created
}

function resize(height: number, offsetTop = 0) {
  Object.assign(viewport, { height, offsetTop })
  viewport.dispatchEvent(new Event('resize'))
}

beforeEach(() => {
  vi.spyOn(window, 'innerHeight', 'get').mockReturnValue(800)
  document.body.innerHTML = ''
  // With the body emptied no text field has the focus, so this measurement resets the inset.
  resize(800)
})

test.each([
  ['<input>', true],
  ['<input type="email">', true],
  ['<input type="decimal">', true],
  ['<textarea></textarea>', true],
  ['<p contenteditable>Заметка</p>', true],
  ['<input type="checkbox">', false],
  ['<input type="date">', false],
  ['<select></select>', false],
  ['<button></button>', false],
])('%s takes typed text: %s', (html, editable) => {
  expect(isEditableTextField(element(html))).toBe(editable)
})

// In the second case 800 - 450 - 50 gives 300; in the last, 800 - 810 is negative and becomes 0.
test.each([
  ['<input>', 500, 0, 300],
  ['<textarea></textarea>', 450, 50, 300],
  ['<input type="checkbox">', 500, 0, 0],
  ['<input>', 810, 0, 0],
])('with %s focused, %i px visible from %i, %i px are covered', (html, height, top, inset) => {
  element(html).focus()
  resize(height, top)
  expect(keyboardInset.value).toBe(inset)
  const property = document.documentElement.style.getPropertyValue('--keyboard-inset')
  // The property may be missing, since an inset that stays 0 is never written.
  expect(property || '0px').toBe(`${inset}px`)
})

test('the field stays in view when the keyboard covers it', async () => {
  const field = element('<input>')
  const scroll = vi.spyOn(field, 'scrollIntoView')
  field.focus()
  resize(500)
  // The second resize comes before the next frame and cancels the first scroll, so only one takes
  // place.
  resize(480)
  await vi.waitFor(() => expect(scroll).toHaveBeenCalledExactlyOnceWith({ block: 'nearest' }))
})

test('the keyboard counts as open while the user moves on to the next field', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const open = useKeyboardOpen()
  element('<input>').focus()
  resize(500)
  // The watcher that follows the inset runs asynchronously, so its effect shows only after a tick.
  await nextTick()
  expect(open.value).toBe(true)

  resize(800)
  await nextTick()
  // 200 ms are less than the closing delay of 250 ms, so the resize below cancels the closing.
  vi.advanceTimersByTime(200)
  resize(500)
  await nextTick()
  vi.advanceTimersByTime(1000)
  expect(open.value).toBe(true)

  resize(800)
  await nextTick()
  vi.advanceTimersByTime(249)
  expect(open.value).toBe(true)
  vi.advanceTimersByTime(1)
  expect(open.value).toBe(false)
  vi.useRealTimers()
})
