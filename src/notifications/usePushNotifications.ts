/*
 * Offers the action that turns on web pushes for the signed-in person. Permission comes first,
 * then the worker, then the registration, so a refusal or a failed worker leaves the service
 * untold.
 */
import { getAppConfig } from '@/core/config'
import { useAuthStore } from '@/identity/authStore'

import { findPushRegistration } from './pushRegistration'
import { getPushState } from './pushState'
import { startPushWorker } from './pushWorker'
import { registerDevice } from './registerDevice'

export function usePushNotifications() {
  const auth = useAuthStore()

  /** Asks for the permission and registers this device; rejects when the service can't be told. */
  async function subscribe(): Promise<boolean> {
    const ownerId = auth.durableAuthorizationScopeId
    const state = getPushState(ownerId)
    if (state === 'subscribed') return true
    if (!ownerId || state === 'unsupported') return false
    if ((await Notification.requestPermission()) !== 'granted') return false

    await startPushWorker()
    // A token already kept for this person is used again; otherwise a random id forms a new
    // address below the stream URL.
    const known = findPushRegistration(ownerId)?.token
    await registerDevice(ownerId, known ?? `${getAppConfig().pushStreamUrl}/${crypto.randomUUID()}`)
    return true
  }

  return { subscribe }
}
