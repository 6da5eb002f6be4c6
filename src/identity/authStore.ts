/*
 * Creates one session object for the store and passes it to the functions that start, recover,
 * change and end the session, so that they act on the same state. Its refs are exposed as they
 * are, next to values computed from them. The store itself adds a flag for finished start-up and
 * the promise of the start. Callers that depend on start-up await `init` or `whenReady`; those
 * that need a confirmed person await `whenConfirmed`, which starts nothing itself.
 */
import { defineStore } from 'pinia'
import { computed, onScopeDispose, ref, watch } from 'vue'

import { useConnectivity } from '@/core/connectivity'

import { refreshToken } from './session/online'
import {
  applyAuthoritativeIdentityProfile,
  forgetBinding,
  trustDevice,
  updateUserName,
  type IdentityProfile,
} from './session/profile'
import { installSessionListeners, recover, resumeOfflineSession } from './session/recovery'
import {
  login,
  prepareWebLoginUrl,
  register,
  silentLogin,
  type LoginOptions,
} from './session/signIn'
import { signOut } from './session/signOut'
import { startWebSession } from './session/start'
import { createSession } from './session/state'

export type { AuthMode, AuthUser } from './session/state'
export type { IdentityProfile } from './session/profile'

/** The signed-in person. Pass the signal of `@/core/identityChange` to work that must end with the session. */
export const useAuthStore = defineStore('auth', () => {
  const session = createSession()
  const { user, authMode, isUnconfirmed } = session
  const { status } = useConnectivity()
  const isInitialized = ref(false)
  // Null before the first `init` and again after a failed one; otherwise the promise that callers
  // of `init` share.
  let starting: Promise<boolean> | null = null
  onScopeDispose(installSessionListeners(session))

  async function start(): Promise<boolean> {
    try {
      const hasSession = await startWebSession(session)
      // Set even when there is no session: it means that the question is settled, not that someone
      // is signed in. A failed start leaves it false.
      isInitialized.value = true
      return hasSession
    } catch (error) {
      // Without this reset, `init` would return the same rejected promise for good and start-up
      // could not be tried again.
      starting = null
      throw error
    }
  }

  const init = (): Promise<boolean> => (starting ??= start())

  return {
    user,
    isInitialized,
    isAuthenticated: session.isAuthenticated,
    isSessionExpired: session.isSessionExpired,
    isSigningOut: session.isSigningOut,
    hasSignInFailed: session.hasSignInFailed,
    authMode,
    accessToken: session.accessToken,
    trainerId: computed(() => user.value?.trainerId ?? null),
    clientId: computed(() => user.value?.clientId ?? null),
    isTrainer: computed(() => user.value?.userType === 'Trainer'),
    isClient: computed(() => user.value?.userType === 'Client'),
    authorizationScopeId: session.authorizationScopeId,
    /**
     * The id under which the person's data are stored on the device. Null until the service has confirmed
     * the person at least once.
     */
    durableAuthorizationScopeId: session.durableAuthorizationScopeId,
    isAuthorizationScopeVerifiedOnline: computed(() => session.confirmation.value === 'now'),
    isUnconfirmed,
    isCutOff: session.isCutOff,
    needsSignIn: session.needsSignIn,

    init,
    // Skips `init` if an offline session has been resumed, since that sets the flag too.
    async whenReady(): Promise<void> {
      if (!isInitialized.value) await init()
    },
    async whenConfirmed(): Promise<void> {
      // A recovery may be running once the network is back, so its outcome is awaited before the
      // flag is read.
      if (authMode.value === 'offline' && status.value === 'online') await session.recovering
      if (!isUnconfirmed.value) return
      // Nothing is awaited between the check above and this watcher, so no change is missed. The
      // flag is true here, so its first change means confirmed. There is no time limit.
      await new Promise((resolve) => watch(isUnconfirmed, resolve, { once: true, flush: 'sync' }))
    },
    refreshToken: () => refreshToken(session),
    /** Tries to get back online without waiting for the next scheduled attempt. */
    recover: () => recover(session, 'scheduled_retry'),
    async resumeOfflineSession(): Promise<boolean> {
      const isResumed = resumeOfflineSession(session)
      // When nothing was resumed the flag stays false, and `whenReady` still goes through the full
      // start.
      if (isResumed) isInitialized.value = true
      return isResumed
    },
    login: (redirectPath?: string, options?: LoginOptions) => login(session, redirectPath, options),
    prepareWebLoginUrl,
    silentLogin: (redirectPath?: string) => silentLogin(session, redirectPath),
    register: (redirectPath?: string) => register(session, redirectPath),
    logout: () => signOut(session),
    terminateForAccountDeletion: ({ redirectPath }: { redirectPath: string }) =>
      signOut(session, redirectPath),

    hasPermission: (permission: string) => user.value?.permissions.includes(permission) ?? false,
    handleAuthorizationScopeMismatch: () => forgetBinding(session),
    applyAuthoritativeIdentityProfile: (identityId: string, profile: IdentityProfile) =>
      applyAuthoritativeIdentityProfile(session, identityId, profile),
    trustDevice: () => trustDevice(session),
    updateUserName: (firstName: string, lastName: string) =>
      updateUserName(session, firstName, lastName),
    updateAvatarUrl(avatarUrl: string | null): void {
      // Hands over a copy with one field replaced; without a user the call does nothing.
      if (user.value) session.setUser({ ...user.value, avatarUrl })
    },
  }
})

export type AuthStore = ReturnType<typeof useAuthStore>
