import { RequestIdentityChangedError } from '@/core/identityChange'
import type { OutboxOwner } from '@/core/outbox'

import { useAuthStore } from './authStore'

/** Whose writes those of now are: whoever was confirmed last, also while the connection comes and goes. */
export function useWriteOwner(): () => OutboxOwner {
  const auth = useAuthStore()
  return () => {
    const { user, durableAuthorizationScopeId: authorizationScopeId } = auth
    if (!user || !authorizationScopeId) throw new RequestIdentityChangedError()
    return { identityId: user.identityId, authorizationScopeId }
  }
}
