/*
 * Checks when a captured push tap can still be taken, using a simulated native plugin and a
 * controlled clock.
 */
import { expect, test, vi } from 'vitest'

import { endIdentity } from '@/core/identityChange'
import { playNativePush } from '@/testing/fakeNativePush'

import { capturePushTaps, TAP_LIFE, takePushTap } from './pushTaps'

test('a tap waits for whoever signs in, not for long and for nobody else', async () => {
  // Only Date is faked, so awaited work and real timers go on as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  const tellPage = playNativePush()
  await capturePushTaps()
  const tap = (notificationId: string): void =>
    tellPage('notificationActionPerformed', { data: { notificationId } })

  tap('1')
  expect(takePushTap()).toEqual({ notificationId: '1' })
  tap('1') // reported twice
  expect(takePushTap()).toBeNull()

  tap('2')
  endIdentity()
  expect(takePushTap()).toBeNull()

  tap('3')
  // The clock stops at exactly TAP_LIFE, so a tap of that age must already count as expired.
  vi.advanceTimersByTime(TAP_LIFE)
  expect(takePushTap()).toBeNull()
})
