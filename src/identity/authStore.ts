import { defineStore } from 'pinia'
import { computed, onScopeDispose, ref } from 'vue'

import { RequestIdentityChangedError } from '@/core/identityChange'
import type { UserType } from '@/domain/authorizationScope'

import { decodeJwtPayload } from './jwt'
import { handleSessionExpired } from './session/ending'
import { refreshToken } from './session/online'
import {
  applyAuthoritativeIdentityProfile,
  clearStaleIdentityProfile,
  handleAuthorizationScopeMismatch,
  saveOfflineSnapshot,
  updateUser,
  type IdentityProfile,
} from './session/profile'
import { installSessionListeners, resumeOfflineSession } from './session/recovery'
import {
  login,
  prepareWebLoginUrl,
  register,
  silentLogin,
  type LoginOptions,
} from './session/signIn'
import { signOut } from './session/signOut'
import { startWebSession } from './session/start'
import { createSession, type AuthUser } from './session/state'

export type { AuthMode, AuthUser } from './session/state'
export type { IdentityProfile } from './session/profile'

/** A trainer's permission wins: trainers may also hold those of a client. */
export function detectUserTypeFromPermissions(permissions: string[]): UserType | null {
  if (permissions.some((name) => name.startsWith('trainers:'))) return 'Trainer'
  return permissions.some((name) => name.startsWith('my:')) ? 'Client' : null
}

export const useAuthStore = defineStore('auth', () => {
  const session = createSession()
  const { user, requestOwnerKey } = session
  const isInitialized = ref(false)
  let starting: Promise<boolean> | null = null
  onScopeDispose(installSessionListeners(session))

  function init(): Promise<boolean> {
    starting ??= startWebSession(session).then(
      (hasSession) => {
        isInitialized.value = true
        return hasSession
      },
      (error: unknown) => {
        starting = null
        throw error
      },
    )
    return starting
  }

  async function whenReady(): Promise<void> {
    if (!isInitialized.value) await init()
  }

  function assertRequestOwner(key: string): void {
    if (requestOwnerKey.value !== key) throw new RequestIdentityChangedError()
  }

  /** A changed binding is another session until the server has confirmed it. */
  function rebind(changes: Partial<AuthUser>): void {
    if (!user.value) return
    session.step('unverified')
    updateUser(session, changes)
  }

  function amend(changes: Partial<AuthUser>): void {
    updateUser(session, changes)
    saveOfflineSnapshot(session)
  }

  return {
    user,
    isInitialized,
    isAuthenticated: session.isAuthenticated,
    isSessionExpired: session.isSessionExpired,
    authMode: session.authMode,
    accessToken: session.accessToken,
    businessUserId: computed(() => user.value?.businessUserId ?? null),
    trainerId: computed(() => user.value?.trainerId ?? null),
    clientId: computed(() => user.value?.clientId ?? null),
    userType: computed(() => user.value?.userType ?? null),
    isTrainer: computed(() => user.value?.userType === 'Trainer'),
    isClient: computed(() => user.value?.userType === 'Client'),
    authorizationScopeId: session.authorizationScopeId,
    durableAuthorizationScopeId: session.durableAuthorizationScopeId,
    requestOwnerKey,
    authorizationSessionGeneration: session.generation,
    authorizationVerificationState: session.verification,
    isAuthorizationScopeVerifiedOnline: session.isVerifiedOnline,
    captureRequestOwnerKey: () => requestOwnerKey.value,
    assertRequestOwner,

    init,
    whenReady,
    refreshToken: () => refreshToken(session),
    async resumeOfflineSession(): Promise<boolean> {
      const isResumed = resumeOfflineSession(session)
      if (isResumed) isInitialized.value = true
      return isResumed
    },
    handleSessionExpired: () => handleSessionExpired(session),
    login: (redirectPath?: string, options?: LoginOptions) => login(session, redirectPath, options),
    prepareWebLoginUrl: (redirectPath?: string) => prepareWebLoginUrl(session, redirectPath),
    silentLogin: (redirectPath?: string) => silentLogin(session, redirectPath),
    register: (redirectPath?: string) => register(session, redirectPath),
    logout: () => signOut(session),
    terminateForAccountDeletion: ({ redirectPath }: { redirectPath: string }) =>
      signOut(session, redirectPath),

    hasPermission: (permission: string) => user.value?.permissions.includes(permission) ?? false,
    setTrainerId: (trainerId: string | null) => rebind({ trainerId }),
    setClientId: (clientId: string | null) => rebind({ clientId }),
    setUserType: (userType: UserType | null) => rebind({ userType }),
    setPermissions: (permissions: string[]) => amend({ permissions: [...permissions] }),
    clearStaleIdentityProfile: (identityId: string) =>
      clearStaleIdentityProfile(session, identityId),
    handleAuthorizationScopeMismatch: (ownerKey: string) =>
      handleAuthorizationScopeMismatch(session, ownerKey),
    applyAuthoritativeIdentityProfile: (identityId: string, profile: IdentityProfile) =>
      applyAuthoritativeIdentityProfile(session, identityId, profile),
    detectUserTypeFromPermissions,
    updateUserName: (firstName: string, lastName: string) => amend({ firstName, lastName }),
    updateAvatarUrl: (avatarUrl: string | null) => amend({ avatarUrl }),
    _parseJwt: decodeJwtPayload,
  }
})

export type AuthStore = ReturnType<typeof useAuthStore>
