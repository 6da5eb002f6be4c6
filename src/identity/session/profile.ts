import {
  buildAuthorizationScopeId,
  type AuthorizationBinding,
  type UserType,
} from '@/domain/authorizationScope'

import { identityOfClaims, type TokenClaims } from '../jwt'
import { clearOfflineSessionSnapshot, writeOfflineSessionSnapshot } from '../offlineSnapshot'
import {
  clearProfileHints,
  isConsistentBinding,
  readProfileHint,
  writeProfileHint,
} from '../profileHint'
import { clearIdentityQueryCache } from '../queryCache'
import { teardownIdentityState } from '../teardown'
import type { AuthUser, Session } from './state'

/** What the server says about an identity. */
export interface IdentityProfile {
  userType: UserType
  businessUserId: string
  trainerId: string | null
  clientId: string | null
  tenantId: string
  permissions: string[]
}

const NO_BINDING = {
  businessUserId: null,
  trainerId: null,
  clientId: null,
  userType: null,
  tenantId: null,
}

export function bindingOf({
  businessUserId,
  trainerId,
  clientId,
  userType,
  tenantId,
}: Pick<AuthUser, keyof typeof NO_BINDING>): Pick<AuthUser, keyof typeof NO_BINDING> {
  return { businessUserId, trainerId, clientId, userType, tenantId }
}

/** The binding last confirmed for an identity on this device. */
export const rememberedBinding = (identityId: string): ReturnType<typeof bindingOf> =>
  bindingOf(readProfileHint(identityId) ?? NO_BINDING)

export function saveOfflineSnapshot(session: Session): void {
  const user = session.user.value
  const authorizationScopeId = session.durableAuthorizationScopeId.value
  if (!user || !authorizationScopeId) return
  const { userType, businessUserId, tenantId } = user
  if (!userType || !businessUserId || !tenantId) return
  void writeOfflineSessionSnapshot({
    ...user,
    userType,
    businessUserId,
    tenantId,
    authorizationScopeId,
  })
}

/** Takes the person out of fresh token claims; what the server said about them stays. */
export function readUserFromClaims(session: Session, claims: TokenClaims | undefined): void {
  const identity = identityOfClaims(claims)
  if (!identity) return
  const current = session.user.value
  const isSamePerson = current?.identityId === identity.identityId
  const next: AuthUser = {
    ...identity,
    ...(isSamePerson ? bindingOf(current) : rememberedBinding(identity.identityId)),
    permissions: isSamePerson ? current.permissions : [],
    avatarUrl: isSamePerson ? current.avatarUrl : null,
  }
  if (JSON.stringify(next) !== JSON.stringify(current)) session.user.value = next
  saveOfflineSnapshot(session)
}

export function updateUser(session: Session, changes: Partial<AuthUser>): void {
  if (session.user.value) session.user.value = { ...session.user.value, ...changes }
}

/**
 * Forgets who the identity is in the business, with all that is kept for that scope. Resolves to
 * whether the session is still the same afterwards.
 */
async function dropBinding(session: Session, user: AuthUser): Promise<boolean> {
  const scope = session.durableAuthorizationScopeId.value
  const stripped: AuthUser = { ...user, ...NO_BINDING, permissions: [], avatarUrl: null }
  session.step('unverified')
  session.user.value = stripped
  const generation = session.generation.value
  clearProfileHints(user.identityId)
  void clearOfflineSessionSnapshot()
  await Promise.all([
    teardownIdentityState(scope, { allowAuthenticatedCleanup: false }),
    clearIdentityQueryCache(),
  ])
  return session.generation.value === generation && session.user.value === stripped
}

export async function clearStaleIdentityProfile(
  session: Session,
  identityId: string,
): Promise<boolean> {
  const user = session.user.value
  return user?.identityId === identityId && dropBinding(session, user)
}

export async function applyAuthoritativeIdentityProfile(
  session: Session,
  identityId: string,
  profile: IdentityProfile,
): Promise<boolean> {
  const { authMode, user } = session
  if (authMode.value !== 'online' || user.value?.identityId !== identityId) return false
  const binding: AuthorizationBinding = { identityId, ...profile }
  const scopeId = buildAuthorizationScopeId(binding)
  if (!scopeId || !isConsistentBinding(profile)) return false
  if (scopeId !== session.authorizationScopeId.value) {
    const isSameSession = await dropBinding(session, user.value)
    if (!isSameSession || authMode.value !== 'online') return false
  }
  updateUser(session, { ...bindingOf(profile), permissions: [...profile.permissions] })
  session.verification.value = 'online-verified'
  writeProfileHint(identityId, profile)
  saveOfflineSnapshot(session)
  return true
}

/** The server no longer accepts the scope of a request; false when the report comes too late. */
export async function handleAuthorizationScopeMismatch(
  session: Session,
  ownerKey: string,
): Promise<boolean> {
  const identityId = session.identityId()
  const isCurrent =
    session.authMode.value === 'online' && session.requestOwnerKey.value === ownerKey
  return isCurrent && identityId !== null && clearStaleIdentityProfile(session, identityId)
}
