/*
 * Checks that a registration already scheduled for an idle moment is abandoned once a sign-out has
 * begun. The device module is mocked, so the test sees only whether the registration was asked
 * for.
 */
import { expect, test, vi } from 'vitest'

import { whenIdle } from '@/core/idle'
import { onFarewell } from '@/identity/farewell'
import { setRouteReplacer } from '@/identity/navigation'
import { signInAsTrainer } from '@/testing/fakeSession'

import { keepDeviceRegistered } from './device'
import { startPushRegistration } from './start'

vi.mock('./device', () => ({
  endAllPushes: async () => undefined,
  keepDeviceRegistered: vi.fn(async () => undefined),
  leaveDevice: async () => undefined,
  sayFarewells: async () => undefined,
}))
// Lets the permission count as granted, so that the farewell takes the path that looks up the
// stored id.
vi.mock('./state', () => ({ canReceivePushes: () => true }))

test('whoever signs out as soon as the page is there is not registered during the farewell', async () => {
  const { auth } = await signInAsTrainer(() => undefined)
  vi.spyOn(console, 'warn').mockReturnValue()
  // Otherwise the sign-out would navigate the test's page away.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  setRouteReplacer(() => Promise.resolve())
  startPushRegistration()
  // Keeps the sign-out open for three idle turns, giving the scheduled work time to run while the
  // person is still signing out. Without this wait, the test could pass merely because that work
  // hadn't had its turn.
  const forget = onFarewell(async () => {
    for (let turn = 0; turn < 3; turn += 1) await new Promise<void>(whenIdle)
  })
  await auth.logout()
  forget()
  vi.unstubAllGlobals()
  expect(keepDeviceRegistered).not.toHaveBeenCalled()
})
