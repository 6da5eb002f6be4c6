/*
 * Runs the signal functions against a plugin that records each call, with the platform set to
 * native. Each test starts on Android with notifications and exact alarms granted, then changes
 * `display`, `exactAlarm` or the platform to reach another status. The recorded `calls` show what
 * the device was told and in which order, and `tap` holds the listener through which the last test
 * plays taps.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { provideNativeNotifications, type NativeNotifications } from '@/core/nativeNotifications'
import * as platform from '@/core/platform'

import { openTappedWorkouts, restTimerNotificationId } from './localSignal'
import {
  cancelRestTimerSignal,
  enableRestTimerSignal,
  requestExactRestTimerSignal,
  scheduleRestTimerSignal,
} from './signal'

vi.mock('@/core/platform', () => ({
  isNative: () => true,
  isAndroid: vi.fn<() => boolean>(),
  isIOS: () => false,
  isStandalone: () => false,
}))

/** Records the shell's notifications. */
let display: string
let exactAlarm: string
/**
 * In the order of the calls, so that tests can check that the old notification goes before the new
 * one is scheduled.
 */
let calls: [name: string, value?: unknown][]
let tap: Parameters<NativeNotifications['addListener']>[1]

const note =
  (name: string) =>
  async (value?: unknown): Promise<void> =>
    void calls.push([name, value])

beforeEach(() => {
  vi.mocked(platform.isAndroid).mockReturnValue(true)
  display = 'granted'
  exactAlarm = 'granted'
  calls = []
  provideNativeNotifications({
    checkPermissions: async () => ({ display }),
    requestPermissions: async () => ({ display }),
    createChannel: note('channel'),
    checkExactNotificationSetting: async () => ({ exact_alarm: exactAlarm }),
    // Changes the shared variable as well, so that the check that follows the request already
    // reads the new setting.
    changeExactNotificationSetting: async () => ({ exact_alarm: (exactAlarm = 'granted') }),
    async schedule(options) {
      // A missing flag counts as exact. On Android an exact notification without the permission
      // leads to a system page instead of being scheduled, so `best-effort` must turn the flag
      // off.
      const isExact = options.notifications.some((one) => one.isExactNotification !== false)
      if (platform.isAndroid() && isExact && exactAlarm === 'denied') calls.push(['system page'])
      else calls.push(['schedule', options])
    },
    cancel: note('cancel'),
    // Keeps the listener, which `openTappedWorkouts` must have registered before a test can call
    // `tap`.
    addListener: (_, listener) => (tap = listener),
  })
})

const target = {
  ownerId: 'authz-v2:anna',
  timerId: 'abc',
  revision: 3,
  endAt: Date.parse('2026-04-18T10:00:00Z'),
  returnPath: '/c/workout/1/2',
}

test('the device is told when to notify, in place of what it knew of the timer', async () => {
  expect(await scheduleRestTimerSignal(target)).toBe('ready')
  // The channel comes first, because the notification names it; cancelling must precede
  // scheduling, since both use the same id.
  expect(calls.map(([name]) => name)).toEqual(['channel', 'cancel', 'schedule'])
  const id = restTimerNotificationId('abc')
  expect(calls.slice(1)).toMatchObject([
    ['cancel', { notifications: [{ id }] }],
    [
      'schedule',
      {
        notifications: [
          {
            id,
            title: 'Отдых закончен',
            sound: 'default',
            schedule: { at: new Date(target.endAt), allowWhileIdle: true },
            extra: { actionUrl: '/c/workout/1/2', authorizationScopeId: 'authz-v2:anna' },
          },
        ],
      },
    ],
  ])
  // Starts a new list, so that the last check sees the cancellation alone.
  calls = []
  expect(await cancelRestTimerSignal(target)).toBe(true)
  expect(calls).toEqual([['cancel', { notifications: [{ id }] }]])
})

// The second and third cases differ only in the platform: the denied exact alarms lower the status
// on Android, while elsewhere they aren't looked at.
test.each([
  { permission: 'denied', alarms: 'granted', isAndroid: true, status: 'permission-denied' },
  { permission: 'granted', alarms: 'denied', isAndroid: true, status: 'best-effort' },
  { permission: 'granted', alarms: 'denied', isAndroid: false, status: 'ready' },
])('$permission, exact alarms $alarms: $status', async (device) => {
  display = device.permission
  exactAlarm = device.alarms
  vi.mocked(platform.isAndroid).mockReturnValue(device.isAndroid)
  expect(await enableRestTimerSignal(null, async () => false)).toBe(device.status)
  expect(await scheduleRestTimerSignal(target)).toBe(device.status)
  // With `best-effort` this also proves that the notification was marked as inexact, since an
  // exact one would have been recorded as `system page`.
  const isScheduled = calls.some(([name]) => name === 'schedule')
  expect(isScheduled).toBe(device.permission === 'granted')
})

test('exact alarms can be allowed later', async () => {
  exactAlarm = 'denied'
  expect(await requestExactRestTimerSignal()).toBe('ready')
})

// The empty text would give 0 and gets 1 instead. For `ab` the sum is 97 * 31 + 98 = 3105.
test.each([
  { text: '', id: 1 },
  { text: 'a', id: 97 },
  { text: 'ab', id: 97 * 31 + 98 },
])('"$text" has the number $id', ({ text, id }) => {
  expect(restTimerNotificationId(text)).toBe(id)
})

test('a tap opens the workout of whoever is signed in, and nothing outside', async () => {
  const open = vi.fn<(path: string) => void>()
  openTappedWorkouts(() => 'authz-v2:anna', open)
  const tapOn = (authorizationScopeId: string, actionUrl: unknown) =>
    tap({ notification: { extra: { authorizationScopeId, actionUrl } } })
  tapOn('authz-v2:boris', '/c/workout')
  tapOn('authz-v2:anna', 'https://example.org')
  // Starts with a slash like a path, but a browser would take what follows the second slash for a
  // host.
  tapOn('authz-v2:anna', '//example.org')
  tapOn('authz-v2:anna', undefined)
  expect(open).not.toHaveBeenCalled()
  tapOn('authz-v2:anna', '/c/workout')
  expect(open.mock.calls).toEqual([['/c/workout']])
})
