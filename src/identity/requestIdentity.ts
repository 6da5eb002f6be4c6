import { RequestIdentityChangedError } from '@/core/identityChange'
import type { AuthorizationScopeId } from '@/domain/authorizationScope'

import { useAuthStore } from './authStore'

/** Who started work of several steps. */
export interface CapturedRequestIdentity {
  readonly identityId: string
  readonly authorizationScopeId: AuthorizationScopeId
  readonly requestOwnerKey: string
}

export function captureRequestIdentity(): CapturedRequestIdentity {
  const { user, durableAuthorizationScopeId, requestOwnerKey } = useAuthStore()
  if (!user || !durableAuthorizationScopeId) throw new RequestIdentityChangedError()
  return {
    identityId: user.identityId,
    authorizationScopeId: durableAuthorizationScopeId,
    requestOwnerKey,
  }
}

/** After each wait: whoever is signed in now must not get the work of somebody else. */
export function assertRequestIdentity(captured: CapturedRequestIdentity): void {
  const now = captureRequestIdentity()
  const isSame =
    now.identityId === captured.identityId &&
    now.authorizationScopeId === captured.authorizationScopeId &&
    now.requestOwnerKey === captured.requestOwnerKey
  if (!isSame) throw new RequestIdentityChangedError()
}
