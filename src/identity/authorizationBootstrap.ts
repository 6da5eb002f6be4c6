import { markServerDegraded } from '@/core/connectivity'
import { ApiError } from '@/core/errors'
import { apiClient, readJson } from '@/core/http'
import { RequestIdentityChangedError } from '@/core/identityChange'
import { buildRegistrationAttribution } from '@/core/marketing'
import { buildAuthorizationScopeId, type UserType } from '@/domain/authorizationScope'

import { detectUserTypeFromPermissions, type AuthStore } from './authStore'

/** The server's word on who an identity is in the business. */
export interface AuthorizationContext {
  userType: UserType
  userId: string
  /** The trainer's workspace; a trainer's own id. */
  tenantId: string
  clientId: string | null
  /** Must be the one that is worked out here as well. */
  authorizationScope: string
}

export interface AuthorizationBootstrap {
  permissions: string[]
  /** Null for an identity that is nobody yet. */
  authorizationContext: AuthorizationContext | null
}

export const getAuthMe = (): Promise<AuthorizationContext> => readJson(apiClient.get('auth/me'))

/** As long as a probe may take: a server that is slower counts as away. */
const PATIENCE = 3000

/** With a binding on the device nobody has to wait for a server that hangs. */
async function fetchPermissions(hasBinding: boolean): Promise<Partial<AuthorizationBootstrap>> {
  const signal = hasBinding ? AbortSignal.timeout(PATIENCE) : undefined
  try {
    return await apiClient.get('auth/permissions', { signal }).json()
  } catch (error) {
    if (signal?.aborted) markServerDegraded()
    throw error
  }
}

export async function fetchAuthorizationBootstrap(
  hasBinding = false,
): Promise<AuthorizationBootstrap> {
  const answer = await fetchPermissions(hasBinding)
  const { permissions } = answer
  const isValid =
    Array.isArray(permissions) && permissions.every((name) => typeof name === 'string')
  if (!isValid) throw new Error('Invalid authorization bootstrap response')
  const isLeftOut = !('authorizationContext' in answer) && permissions.length > 0
  const authorizationContext = isLeftOut ? await getAuthMe() : (answer.authorizationContext ?? null)
  const known = detectUserTypeFromPermissions(permissions)
  if (authorizationContext && known && known !== authorizationContext.userType) {
    throw new Error('Authoritative identity type mismatch')
  }
  return { permissions, authorizationContext }
}

/** The answer is the new trainer's id, bare or in a record. */
export async function registerSelfAsTrainer(): Promise<{ trainerId: string }> {
  const json = buildRegistrationAttribution()
  const answer = await readJson<string | { trainerId: string }>(
    apiClient.post('trainers/register-self', json && { json }),
  )
  return typeof answer === 'string' ? { trainerId: answer } : answer
}

export const isKnownAsClient = (error: unknown): boolean =>
  error instanceof ApiError &&
  error.isConflict &&
  error.problem?.error_code === 'Trainers.IdentityIsClient'

export function assertAuthoritativeBinding(
  { userType, userId, tenantId, clientId, authorizationScope }: AuthorizationContext,
  identityId: string,
): void {
  const isComplete = userType === 'Trainer' ? !clientId && userId === tenantId : Boolean(clientId)
  if (!isComplete) throw new Error(`Invalid ${userType.toLowerCase()} authorization binding`)
  const scope = buildAuthorizationScopeId({
    identityId,
    userType,
    businessUserId: userId,
    tenantId,
    clientId,
  })
  if (!scope || scope !== authorizationScope) {
    throw new Error('Authoritative authorization scope mismatch')
  }
}

export function assertOnlineIdentityOwner(
  store: AuthStore,
  identityId: string,
  ownerKey: string,
): void {
  const isOnline = store.authMode === 'online' && store.user?.identityId === identityId
  if (!isOnline) throw new RequestIdentityChangedError()
  store.assertRequestOwner(ownerKey)
}

/** Makes the server's word the session's; the work goes on under the key that this returns. */
export async function applyAuthoritativeBinding(
  store: AuthStore,
  identityId: string,
  ownerKey: string,
  context: AuthorizationContext,
  permissions: string[],
): Promise<string> {
  assertOnlineIdentityOwner(store, identityId, ownerKey)
  assertAuthoritativeBinding(context, identityId)
  const { userType, userId, tenantId, clientId } = context
  const isApplied = await store.applyAuthoritativeIdentityProfile(identityId, {
    userType,
    businessUserId: userId,
    trainerId: userType === 'Trainer' ? userId : null,
    clientId: userType === 'Client' ? clientId : null,
    tenantId,
    permissions,
  })
  if (!isApplied) throw new RequestIdentityChangedError()
  const newOwnerKey = store.captureRequestOwnerKey()
  assertOnlineIdentityOwner(store, identityId, newOwnerKey)
  return newOwnerKey
}
