import { useQueryClient } from '@tanstack/vue-query'
import { useEventListener, usePermission } from '@vueuse/core'
import { computed, readonly, ref } from 'vue'

import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { useAuthStore } from '@/identity/authStore'

import { switchDeviceOff, switchDeviceOn } from './device'
import { askForPushPermission } from './permission'
import { isPushPossible } from './service'
import { getPushState } from './state'
import { PushStepError } from './steps'

/** What the service tells of this person's devices. */
const STALE = [queryKeys.pushTokens.all(), queryKeys.my.checkinSchedules()]

const isRequesting = ref(false)
/** Some browsers lack what the messaging client needs; that is known once it has been loaded. */
const isImpossible = ref(false)
/** Why this device could not be registered. */
const errorMessage = ref<string | null>(null)

export function usePushNotifications() {
  const auth = useAuthStore()
  const queryClient = useQueryClient()
  const permission = usePermission('notifications')

  const state = computed(() => {
    void permission.value // people also change it in the browser's settings
    if (isRequesting.value) return 'requesting'
    return isImpossible.value ? 'unsupported' : getPushState(auth.durableAuthorizationScopeId)
  })

  // A device may also have been registered by itself, after the page had asked what is known of it.
  useEventListener('palvano:push-registration-changed', () => invalidate(queryClient, STALE))

  async function initialize(): Promise<void> {
    errorMessage.value = null
    try {
      isImpossible.value = !(await isPushPossible())
    } catch (error) {
      console.warn('[push] isSupported check failed:', error) // without a connection, as a rule
    }
  }

  /**
   * To be called in the press itself: later, some browsers refuse to ask for the permission. Rejects
   * when the device could not be registered.
   */
  async function subscribe(): Promise<boolean> {
    const ownerId = auth.durableAuthorizationScopeId
    if (state.value === 'subscribed') return true
    if (!ownerId || state.value === 'unsupported' || isRequesting.value) return false
    errorMessage.value = null
    isRequesting.value = true
    try {
      if (!(await askForPushPermission())) return false
      await switchDeviceOn(ownerId)
    } catch (error) {
      if (error instanceof PushStepError) errorMessage.value = error.message
      throw error
    } finally {
      isRequesting.value = false
    }
    invalidate(queryClient, STALE)
    return true
  }

  /** Rejects, and leaves pushes on, when the service can't be told. */
  async function unsubscribe(): Promise<void> {
    const ownerId = auth.durableAuthorizationScopeId
    if (ownerId) await switchDeviceOff(ownerId).finally(() => invalidate(queryClient, STALE))
  }

  return { state, errorMessage: readonly(errorMessage), initialize, subscribe, unsubscribe }
}
