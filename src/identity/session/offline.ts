import { clearReachable } from '@/core/connectivity'

import { readIdentityFromToken } from '../jwt'
import { readProfileHint } from '../profileHint'
import type { StoredWebTokens } from '../webTokenStorage'
import { leaveToOtherIdentity } from './ending'
import { bindingOf, rememberedBinding } from './profile'
import type { RecoveryReason, RecoveryTrigger } from './recoveryReport'
import type { Session } from './state'
import { isUsable } from './tokens'

interface OfflineEntry {
  reason?: RecoveryReason
  trigger?: RecoveryTrigger
  /** The session that is to go on: the stored tokens must still be its own. */
  expected?: { identityId: string | null; scopeId: string | null }
}

function belongsTo(
  session: Session,
  record: StoredWebTokens,
  { identityId, scopeId }: NonNullable<OfflineEntry['expected']>,
): boolean {
  if (!identityId || record.ownerIdentityId !== identityId) return false
  if (session.identityId() !== identityId) return false
  if (session.authorizationScopeId.value !== scopeId) return false
  const hint = readProfileHint(identityId)
  return !hint || hint.authorizationScopeId === scopeId
}

/** Goes on without the identity server, with the tokens and the binding that the device holds. */
export function enterOfflineSession(
  session: Session,
  record: StoredWebTokens | null,
  { reason = 'offline_session', trigger = 'bootstrap', expected }: OfflineEntry = {},
): boolean {
  if (!isUsable(record)) return false
  if (expected && !belongsTo(session, record, expected)) {
    leaveToOtherIdentity(session, expected.identityId)
    return false
  }
  const identity = readIdentityFromToken(record.token)
  if (!identity) return false
  const user = session.user.value
  const binding = expected && user ? bindingOf(user) : rememberedBinding(identity.identityId)

  session.claim = record
  session.report.start(reason, trigger)
  session.step(binding.businessUserId ? 'offline-cached' : 'unverified')
  session.offlineAccessToken.value = record.token
  session.adapter.value = null
  session.user.value = { ...identity, ...binding, permissions: [], avatarUrl: null }
  session.isSessionExpired.value = false
  session.cancelRefresh()
  session.authMode.value = 'offline'
  clearReachable()
  return true
}
