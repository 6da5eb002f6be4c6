/*
 * Checks that `deviceValues` turns a throwing `localStorage` getter into plain fallback results,
 * since the storage is opened anew inside each guarded call.
 */
import { expect, test, vi } from 'vitest'

import { deviceValues } from './webStorage'

test('a closed storage remembers nothing and breaks nothing', () => {
  vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('Access is denied', 'SecurityError')
  })
  expect(deviceValues.write('key', 'value')).toBe(false)
  deviceValues.remove('key')
  expect([deviceValues.read('key'), deviceValues.listKeys()]).toEqual([null, []])
})
