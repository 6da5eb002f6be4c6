import { useQueryClient } from '@tanstack/vue-query'
import { useEventListener, usePermission } from '@vueuse/core'
import { computed, readonly, ref, shallowRef } from 'vue'

import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { useAuthStore } from '@/identity/authStore'

import { switchDeviceOff, switchDeviceOn } from './device'
import { askForPushPermission } from './permission'
import { isPushPossible } from './service'
import { getPushState } from './state'
import { PushStepError } from './steps'

/** Queries whose answers depend on the registered devices. */
const STALE = [queryKeys.pushTokens.all(), queryKeys.my.checkinSchedules()]

/** The question for the permission is open. People may overlook it, so it blocks nothing. */
const isAsking = ref(false)
const registering = shallowRef<Promise<void> | null>(null)
/** The browser doesn't support the messaging client; known only after that was loaded. */
const isImpossible = ref(false)
/** The reason why this device couldn't be registered. */
const errorMessage = ref<string | null>(null)

export function usePushNotifications() {
  const auth = useAuthStore()
  const queryClient = useQueryClient()
  const permission = usePermission('notifications')

  const state = computed(() => {
    void permission.value // a dependency: the permission may be changed in the browser's settings
    if (isAsking.value || registering.value) return 'requesting'
    return isImpossible.value ? 'unsupported' : getPushState(auth.durableAuthorizationScopeId)
  })

  // The device may be registered automatically after these queries were loaded.
  useEventListener('palvano:push-registration-changed', () => invalidate(queryClient, STALE))

  async function initialize(): Promise<void> {
    errorMessage.value = null
    try {
      isImpossible.value = !(await isPushPossible())
    } catch (error) {
      console.warn('[push] isSupported check failed:', error) // usually without a connection
    }
  }

  /**
   * Must be called directly in the click handler: later, some browsers refuse the permission prompt.
   * Rejects if the device can't be registered.
   */
  async function subscribe(): Promise<boolean> {
    const ownerId = auth.durableAuthorizationScopeId
    if (state.value === 'subscribed') return true
    if (!ownerId || state.value === 'unsupported' || registering.value) return false
    errorMessage.value = null
    try {
      isAsking.value = true
      const isAllowed = await askForPushPermission().finally(() => (isAsking.value = false))
      if (!isAllowed || auth.durableAuthorizationScopeId !== ownerId) return false
      // Repeated questions get one answer.
      registering.value ??= switchDeviceOn(ownerId).finally(() => (registering.value = null))
      await registering.value
    } catch (error) {
      if (error instanceof PushStepError) errorMessage.value = error.message
      throw error
    }
    invalidate(queryClient, STALE)
    return true
  }

  /** Rejects and leaves pushes on if the service can't be reached. */
  async function unsubscribe(): Promise<void> {
    const ownerId = auth.durableAuthorizationScopeId
    if (ownerId) await switchDeviceOff(ownerId).finally(() => invalidate(queryClient, STALE))
  }

  return {
    state,
    isAsking: readonly(isAsking),
    errorMessage: readonly(errorMessage),
    initialize,
    subscribe,
    unsubscribe,
  }
}
