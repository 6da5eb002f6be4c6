/*
 * Checks what holds an automatic reload back: a dialog that is open, or work registered as unsafe.
 */
import { expect, test } from 'vitest'

import { canAutoReload } from './canAutoReload'
import { beginUnsafeWork } from './unsafeWork'

test.each([
  ['<input value="поиск" />', true],
  ['<div role="dialog" aria-hidden="true"></div>', true],
  ['<dialog></dialog>', true],
  ['<div role="dialog"></div>', false],
  ['<dialog open></dialog>', false],
])('a page with %s may be reloaded: %s', (html, answer) => {
  // Never attached to the document, so its dialogs can't affect the next test, which examines the
  // whole page.
  const page = document.createElement('div')
  page.innerHTML = html
  expect(canAutoReload(page)).toBe(answer)
})

test('unsaved or running work holds a reload back', () => {
  const end = beginUnsafeWork()
  expect(canAutoReload()).toBe(false)
  end()
  expect(canAutoReload()).toBe(true)
})
