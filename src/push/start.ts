import { watch } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { getIdentitySignal } from '@/core/identityChange'
import { whenIdle } from '@/core/idle'
import { getNativePush } from '@/core/nativePush'
import { isNative } from '@/core/platform'
import { useAuthStore } from '@/identity/authStore'
import { onFarewell } from '@/identity/farewell'

import { endAllPushes, keepDeviceRegistered, leaveDevice, sayFarewells } from './device'
import { followShellPermission, getPushPermission } from './permission'
import { getStoredPushRegistrationId } from './registration'
import { canReceivePushes } from './state'

const warn = (error: unknown): void => console.warn('[push] registration failed:', error)

/** Registers the device for the signed-in person and removes the registration on sign-out. */
export function startPushRegistration(): void {
  const auth = useAuthStore()
  const { status } = useConnectivity()

  /** The signed-in person while the service is reachable; null during a sign-out. */
  const getReachableOwner = (): string | null =>
    status.value === 'online' && !auth.isSigningOut && !auth.needsSignIn
      ? auth.durableAuthorizationScopeId
      : null

  async function catchUp(ownerId: string): Promise<void> {
    if (getReachableOwner() !== ownerId) return
    await sayFarewells(ownerId)
    if (getReachableOwner() === ownerId) await keepDeviceRegistered(ownerId)
  }

  function catchUpWhenIdle(): void {
    const ownerId = getReachableOwner()
    if (ownerId) whenIdle(() => void catchUp(ownerId).catch(warn))
  }

  // Also registers after the permission was granted in the system's settings.
  watch([getReachableOwner, getPushPermission], catchUpWhenIdle, { immediate: true })
  if (isNative()) {
    followShellPermission()
    getNativePush().addListener('tokenReceived', catchUpWhenIdle)
  }
  watch(
    () => auth.durableAuthorizationScopeId,
    (_, before) => {
      if (before) void leaveDevice(before).catch(warn)
    },
  )

  watch(
    () => auth.needsSignIn,
    (isOver) => {
      if (isOver) void endAllPushes().catch(warn)
    },
    { immediate: true },
  )

  onFarewell(async () => {
    const ownerId = auth.authorizationScopeId
    if (!ownerId) return
    const identity = getIdentitySignal()
    // Without the permission, the service may have removed the registration itself.
    const heldId = canReceivePushes() ? getStoredPushRegistrationId(ownerId) : null
    await leaveDevice(ownerId)
    identity.throwIfAborted()
    await sayFarewells(ownerId, heldId)
  })
}
