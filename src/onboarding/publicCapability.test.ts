/*
 * Checks the link store through the reactive value and the tab's session storage together, since a
 * change must reach both. The held links outlast a single test, so the second test needs
 * 'onboarding' to be still empty in memory when it starts.
 */
import { expect, test } from 'vitest'

import {
  clearPublicCapability,
  markUnanswered,
  storePublicCapability,
  usePublicCapability,
} from './publicCapability'

test('a link is handed over for this tab, and a bad one takes the earlier one away', () => {
  const first = storePublicCapability('invitation', ' Tz7wRb2dLx9H ')
  expect(first?.code).toBe('Tz7wRb2dLx9H')
  const current = usePublicCapability('invitation')
  expect(current.value).toEqual(first)
  // Opening the same code again gives a new id, so queries keyed by the id don't reuse the earlier
  // opening's answer.
  expect(storePublicCapability('invitation', 'Tz7wRb2dLx9H')?.id).not.toBe(first?.id)
  expect(sessionStorage.getItem('palvano:public-capability:invitation')).toContain('Tz7wRb2dLx9H')

  // One character above the limit of 256.
  expect(storePublicCapability('invitation', 'x'.repeat(257))).toBeNull()
  expect(current.value).toBeNull()
  expect(sessionStorage.getItem('palvano:public-capability:invitation')).toBeNull()
})

test('after a reload the link is read from the storage, unless that is spoilt', () => {
  const key = 'palvano:public-capability:onboarding'
  sessionStorage.setItem(key, '{"code":" ","id":"1"}')
  expect(usePublicCapability('onboarding').value).toBeNull()
  // The refused entry left the held value null, so this call reads the storage again.
  sessionStorage.setItem(key, '{"code":"abc","id":"1"}')
  expect(usePublicCapability('onboarding').value).toEqual({ code: 'abc', id: '1' })
  // The stored id is '1', so a mark for another id writes nothing.
  markUnanswered('onboarding', 'another', true)
  expect(sessionStorage.getItem(key)).not.toContain('isUnanswered')
  markUnanswered('onboarding', '1', true)
  expect(sessionStorage.getItem(key)).toBe('{"code":"abc","id":"1","isUnanswered":true}')
})

test('a page that is done takes away its own link, and none that was opened since', () => {
  const first = storePublicCapability('onboarding', 'first')
  const second = storePublicCapability('onboarding', 'second')
  // The second link has replaced the first in memory and storage, so the first id matches neither.
  clearPublicCapability('onboarding', first?.id ?? '')
  expect(usePublicCapability('onboarding').value).toEqual(second)
  clearPublicCapability('onboarding', second?.id ?? '')
  expect(usePublicCapability('onboarding').value).toBeNull()
})
