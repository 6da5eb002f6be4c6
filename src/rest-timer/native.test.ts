import { expect, test, vi } from 'vitest'

import { playNativeApp } from '@/testing/fakeNativeApp'

import * as signal from './signal'
import { useRestTimer } from './useRestTimer'

vi.mock('./signal')

test('in a native shell the device gives the signal, as long as the application is out of sight', async () => {
  localStorage.clear()
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  vi.mocked(signal.scheduleRestTimerSignal).mockResolvedValue('ready')
  const tell = playNativeApp()

  const timer = useRestTimer()
  timer.setWorkoutContext({ workoutScope: 'self:1:2', returnPath: '/workout' })
  await timer.initialize('anna')
  await timer.startTimer(60)
  expect(signal.scheduleRestTimerSignal).not.toHaveBeenCalled()

  for (const times of [1, 2]) {
    tell('appStateChange', { isActive: false })
    await expect.poll(() => signal.scheduleRestTimerSignal).toHaveBeenCalledTimes(times)
    tell('appStateChange', { isActive: true })
    await expect.poll(() => signal.cancelRestTimerSignal).toHaveBeenCalledTimes(times)
  }
  await timer.skipTimer()
})
