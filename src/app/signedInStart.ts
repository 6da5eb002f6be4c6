import type { QueryClient } from '@tanstack/vue-query'
import { watchEffect } from 'vue'

import { useAuthStore } from '@/identity/authStore'

import { startWhenLoaded } from './startWhenLoaded'

/** It is loaded with the first confirmed scope: the public pages have no use for it. */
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
