import type { QueryClient } from '@tanstack/vue-query'
import { watchEffect } from 'vue'

import { useAuthStore } from '@/identity/authStore'

import { startWhenLoaded } from './startWhenLoaded'

/** Loads `signedInWork` once somebody is signed in, since public pages don't need it. */
export function startWorkWhenSignedIn(queryClient: QueryClient): void {
  const auth = useAuthStore()
  let hasStarted = false
  watchEffect(() => {
    if (hasStarted || !auth.durableAuthorizationScopeId) return
    hasStarted = true
    void startWhenLoaded(
      () => import('./signedInWork'),
      ({ startSignedInWork }) => startSignedInWork(queryClient),
    )
  })
}
