import { RequestIdentityChangedError } from '@/core/identityChange'
import type { OutboxOwner } from '@/core/outbox'

import { useAuthStore } from './authStore'

/** The person to whom new writes belong, also offline. Throws when nobody was ever confirmed. */
export function useWriteOwner(): () => OutboxOwner {
  const auth = useAuthStore()
  return () => {
    const { user, durableAuthorizationScopeId: authorizationScopeId } = auth
    if (!user || !authorizationScopeId) throw new RequestIdentityChangedError()
    return { identityId: user.identityId, authorizationScopeId }
  }
}
