/*
 * Follows a missing module to the address the page would load, cancelling the navigation so that
 * the test page survives.
 */
import { expect, test, vi } from 'vitest'

import { markServerHealthy } from '@/core/connectivity'

import { recoverFromMissingModule } from './missingModule'

test('the page that lacks a module is loaded anew on this domain, whatever its path looks like', () => {
  markServerHealthy()
  // A leftover marker would refuse the reload.
  sessionStorage.clear()
  const leaveFor = vi.fn<(address: string) => void>()
  const stay = (event: NavigateEvent): void => {
    event.preventDefault()
    leaveFor(event.destination.url)
  }
  window.navigation.addEventListener('navigate', stay)
  const missing = new TypeError('Failed to fetch dynamically imported module')
  recoverFromMissingModule(missing, '//evil.example/x?page=2#top')
  // The listener can go at once, since assign() fires the navigate event before it returns.
  window.navigation.removeEventListener('navigate', stay)
  expect(leaveFor.mock.calls).toEqual([[`${location.origin}//evil.example/x?page=2`]])
})
