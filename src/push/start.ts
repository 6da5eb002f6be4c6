import { watch } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { getIdentitySignal } from '@/core/identityChange'
import { whenIdle } from '@/core/idle'
import { useAuthStore } from '@/identity/authStore'
import { onFarewell } from '@/identity/farewell'

import { keepDeviceRegistered, leaveDevice, sayFarewells } from './device'
import { canReceivePushes } from './state'

const warn = (error: unknown): void => console.warn('[push] registration failed:', error)

/** Pushes come to whoever is signed in, and go with them. */
export function startPushRegistration(): void {
  const auth = useAuthStore()
  const { status } = useConnectivity()

  async function catchUp(ownerId: string): Promise<void> {
    if (auth.durableAuthorizationScopeId !== ownerId) return
    await sayFarewells(ownerId)
    if (canReceivePushes()) await keepDeviceRegistered(ownerId)
  }

  watch(
    () => (status.value === 'online' ? auth.durableAuthorizationScopeId : null),
    (ownerId) => {
      if (ownerId) whenIdle(() => void catchUp(ownerId).catch(warn))
    },
    { immediate: true },
  )
  watch(
    () => auth.durableAuthorizationScopeId,
    (_, before) => {
      if (before) void leaveDevice(before).catch(warn)
    },
  )

  onFarewell(async () => {
    const ownerId = auth.authorizationScopeId
    if (!ownerId) return
    const identity = getIdentitySignal()
    await leaveDevice(ownerId)
    identity.throwIfAborted()
    await sayFarewells(ownerId)
  })
}
