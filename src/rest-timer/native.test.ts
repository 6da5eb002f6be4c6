/*
 * Plays a native application that moves between foreground and background, and checks when the
 * timer orders or cancels the device's signal. The signal functions are mocked, whereas records,
 * store and lifecycle are real and keep their state between the tests.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { playNativeApp } from '@/testing/fakeNativeApp'

import { writeTimer } from './records'
import * as signal from './signal'
import { start } from './transitions'
import { cancelRestTimerOnLogout, useRestTimer } from './useRestTimer'

vi.mock('./signal')

const WORKOUT = { workoutScope: 'self:1:2', returnPath: '/workout' }

const tell = playNativeApp()

beforeEach(() => {
  localStorage.clear()
  vi.clearAllMocks()
  // Must precede the first `initialize`, which asks once whether to follow the application's
  // state.
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  vi.mocked(signal.scheduleRestTimerSignal).mockResolvedValue('ready')
})

test('an application that starts anew during a rest announces the end itself', async () => {
  // Epoch 1 is what the first claim of ownership writes into the emptied storage, so the record
  // counts as the person's own.
  const hand = { ownerId: 'boris', ownerEpoch: 1, allocateRevision: () => 1 }
  const found = start(60, WORKOUT, hand)
  writeTimer(found)
  const timer = useRestTimer()
  await timer.initialize('boris')
  expect(timer.isRunning.value).toBe(true)
  expect(signal.cancelRestTimerSignal).toHaveBeenCalledExactlyOnceWith(found)
  await cancelRestTimerOnLogout()
})

test('in a native shell the device gives the signal, as long as the application is out of sight', async () => {
  const timer = useRestTimer()
  timer.setWorkoutContext(WORKOUT)
  await timer.initialize('anna')
  await timer.startTimer(60)
  expect(signal.scheduleRestTimerSignal).not.toHaveBeenCalled()

  // The counts add up over both rounds, so a superfluous call fails too. Each poll lets the
  // watcher run before the next change; two changes at once would cancel each other out unnoticed.
  for (const times of [1, 2]) {
    tell('appStateChange', { isActive: false })
    await expect.poll(() => signal.scheduleRestTimerSignal).toHaveBeenCalledTimes(times)
    tell('appStateChange', { isActive: true })
    await expect.poll(() => signal.cancelRestTimerSignal).toHaveBeenCalledTimes(times)
  }
  await timer.skipTimer()
})
