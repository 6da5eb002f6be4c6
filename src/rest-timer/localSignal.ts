/*
 * Lets the device itself announce the end of a rest by a native notification. Scheduling checks
 * the permission, replaces what was scheduled for the same timer and returns the status that
 * decided how exact the notification is. Failures while checking or asking for permission become a
 * status, whereas those of cancelling and scheduling reach the caller. The notification carries
 * the path and the owner in `extra`, which come back with a tap and decide whether the workout is
 * opened.
 */
import { identifyRestTap, noteFollowedTap, wasTapFollowed } from '@/core/followedTap'
import { isRecord } from '@/core/isRecord'
import {
  getNativeNotifications,
  type LocalNotification,
  type NativeNotifications,
} from '@/core/nativeNotifications'
import { isAndroid, isNative } from '@/core/platform'

import type { RestTimerSignalStatus, RestTimerSignalTarget } from './types'

const CHANNEL = {
  id: 'palvano_rest_timer',
  name: 'Таймер отдыха',
  description: 'Сигнал об окончании отдыха между подходами',
  importance: 4,
  visibility: 1,
  vibration: true,
} as const

/** Notifications have numeric ids; the same id replaces the earlier notification of a timer. */
export function restTimerNotificationId(timerId: string): number {
  let hash = 0
  for (const character of timerId) {
    // `Math.imul` and `| 0` keep the value a 32-bit integer; a plain product would grow with the
    // length of the id and lose its low digits.
    hash = (Math.imul(hash, 31) + character.charCodeAt(0)) | 0
  }
  // The sign is dropped, and 0, as for an empty text, becomes 1.
  return Math.abs(hash) || 1
}

/**
 * `best-effort` still allows scheduling, but only of an inexact notification.
 */
async function checkExactness(plugin: NativeNotifications): Promise<RestTimerSignalStatus> {
  if (!isAndroid()) return 'ready'
  const setting = await plugin.checkExactNotificationSetting()
  return setting.exact_alarm === 'granted' ? 'ready' : 'best-effort'
}

/**
 * Only looks and never prompts. A permission that is neither granted nor denied gives `idle`, so
 * the person can still be asked.
 */
export async function checkLocalSignal(): Promise<RestTimerSignalStatus> {
  try {
    const plugin = getNativeNotifications()
    const { display } = await plugin.checkPermissions()
    if (display === 'denied') return 'permission-denied'
    // Without `await` a rejection would bypass the `catch` below.
    return display === 'granted' ? await checkExactness(plugin) : 'idle'
  } catch {
    return 'unsupported'
  }
}

export async function enableLocalSignal(): Promise<RestTimerSignalStatus> {
  try {
    const plugin = getNativeNotifications()
    const { display } = await plugin.requestPermissions()
    // After the request, anything but a grant counts as a refusal, also an answer that
    // `checkLocalSignal` would call `idle`.
    if (display !== 'granted') return 'permission-denied'
    if (isAndroid()) await plugin.createChannel(CHANNEL)
    return await checkExactness(plugin)
  } catch {
    return 'unsupported'
  }
}

export async function requestExactAlarms(): Promise<RestTimerSignalStatus> {
  try {
    await getNativeNotifications().changeExactNotificationSetting()
    return await checkLocalSignal()
  } catch {
    // Reached only if the request itself fails, since `checkLocalSignal` catches its own errors.
    return 'best-effort'
  }
}

const describe = (target: RestTimerSignalTarget, isExact: boolean): LocalNotification => ({
  id: restTimerNotificationId(target.timerId),
  title: 'Отдых закончен',
  body: 'Пора к следующему подходу',
  channelId: CHANNEL.id,
  sound: 'default',
  schedule: { at: new Date(target.endAt), allowWhileIdle: true },
  isExactNotification: isExact,
  extra: {
    kind: 'restTimerCompleted',
    timerId: target.timerId,
    revision: target.revision,
    actionUrl: target.returnPath,
    authorizationScopeId: target.ownerId,
  },
  autoCancel: true,
})

export async function cancelLocalSignal(timerId: string): Promise<void> {
  await getNativeNotifications().cancel({
    notifications: [{ id: restTimerNotificationId(timerId) }],
  })
}

export async function scheduleLocalSignal(
  target: RestTimerSignalTarget,
): Promise<RestTimerSignalStatus> {
  // Checked anew for each signal, as the permission can be changed in the system settings at any
  // time.
  const status = await checkLocalSignal()
  if (status !== 'ready' && status !== 'best-effort') return status
  const plugin = getNativeNotifications()
  if (isAndroid()) await plugin.createChannel(CHANNEL)
  // The id depends on the timer alone, so this also removes the notification of an earlier
  // revision.
  await cancelLocalSignal(target.timerId)
  await plugin.schedule({ notifications: [describe(target, status === 'ready')] })
  return status
}

/** A tap on the notification opens the workout, unless another person has signed in since. */
export function openTappedWorkouts(
  getOwnerId: () => string | null,
  open: (path: string) => unknown,
): void {
  if (!isNative()) return
  getNativeNotifications().addListener('localNotificationActionPerformed', ({ notification }) => {
    const { extra } = notification
    if (!isRecord(extra) || typeof extra.actionUrl !== 'string') return
    const id = identifyRestTap(extra)
    const isOwn = extra.authorizationScopeId === getOwnerId()
    // The owner is read at the time of the tap, not of the registration. The pattern wants one
    // slash without a second: `/c/workout` passes, `//example.org` doesn't.
    if (!isOwn || wasTapFollowed(id) || !/^\/(?!\/)/.test(extra.actionUrl)) return
    // Noted before opening, so that a repeated report of the same tap stops at the check above.
    noteFollowedTap(id)
    open(extra.actionUrl)
  })
}
