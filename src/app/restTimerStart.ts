/*
 * Ties the lazily loaded rest timer to the signed-in person. One effect sets the shared wanted
 * flag when a timer is stored, another loads and binds the timer once there is both a scope id and
 * the flag, and the farewell callback cancels it.
 */
import { watchEffect } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { useAuthStore } from '@/identity/authStore'
import { onFarewell } from '@/identity/farewell'
import { hasRestTimerOwner, hasStoredRestTimer, isRestTimerWanted } from '@/rest-timer/presence'

import { restTimerFace } from './restTimerFace'

const loadTimer = () => import('@/rest-timer/useRestTimer')

/** Loads the rest timer for the signed-in person when a page needs it or a stored timer exists. */
export function startRestTimerWhenWanted(): void {
  const auth = useAuthStore()
  const { onReconnect } = useConnectivity()

  async function bind(scopeId: string): Promise<void> {
    try {
      const [{ useRestTimer }, face] = await Promise.all([loadTimer(), import('./RestTimer.vue')])
      restTimerFace.value = face.default
      // The person may have signed out or changed during the loading, and the old scope must not
      // be started then.
      if (auth.durableAuthorizationScopeId === scopeId) await useRestTimer().initialize(scopeId)
    } catch (error) {
      console.warn('[rest-timer] start failed:', error)
      const stopWaiting = onReconnect(() => {
        // Unsubscribing first gives one retry per failure; `bind` subscribes again if that fails
        // too.
        stopWaiting()
        void bind(scopeId)
      })
    }
  }

  function notice(): void {
    if (auth.durableAuthorizationScopeId && hasStoredRestTimer()) isRestTimerWanted.value = true
  }
  watchEffect(notice)
  window.addEventListener('storage', notice) // another tab may start a timer

  watchEffect(() => {
    const scopeId = auth.durableAuthorizationScopeId
    if (scopeId && isRestTimerWanted.value) void bind(scopeId)
  })

  onFarewell(async () => {
    // Without an owner, signing out doesn't have to load the timer's module.
    if (!hasRestTimerOwner()) return
    const { cancelRestTimerOnLogout } = await loadTimer()
    await cancelRestTimerOnLogout(auth.authorizationScopeId ?? undefined)
  })
}
