import { getAppConfig } from '@/core/config'
import { getIdentitySignal } from '@/core/identityChange'
import { useAuthStore } from '@/identity/authStore'

import { pushApi } from './pushApi'
import { findPushRegistration, keepPushRegistration } from './pushRegistration'
import { getPushState } from './pushState'
import { startPushWorker } from './pushWorker'

export function usePushNotifications() {
  const auth = useAuthStore()

  /** Asks for the permission and registers this device; rejects when the service can't be told. */
  async function subscribe(): Promise<boolean> {
    const ownerId = auth.durableAuthorizationScopeId
    const state = getPushState(ownerId)
    if (state === 'subscribed') return true
    if (!ownerId || state === 'unsupported') return false
    const identity = getIdentitySignal()
    if ((await Notification.requestPermission()) !== 'granted') return false

    await startPushWorker()
    const known = findPushRegistration(ownerId)?.token
    const token = known ?? `${getAppConfig().pushStreamUrl}/${crypto.randomUUID()}`
    const registration = await pushApi.register(token)
    identity.throwIfAborted()
    keepPushRegistration({ version: 4, ownerId, platform: 'web', token, ...registration })
    return true
  }

  return { subscribe }
}
