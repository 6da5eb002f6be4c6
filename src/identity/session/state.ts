import { computed, ref, shallowRef, triggerRef } from 'vue'

import { endIdentity } from '@/core/identityChange'
import { buildAuthorizationScopeId } from '@/domain/authorizationScope'

import type { Adapter } from '../identityServer'
import { secondsLeft, type TokenIdentity } from '../jwt'
import type { UserBinding } from '../profileHint'
import type { StoredWebTokens } from '../webTokenStorage'
import { createRecoveryReport } from './recoveryReport'

export interface AuthUser extends TokenIdentity, UserBinding {
  permissions: string[]
  avatarUrl: string | null
}

export type AuthMode = 'online' | 'offline'

export function createSession() {
  const user = shallowRef<AuthUser | null>(null)
  const authMode = ref<AuthMode>('online')
  const isSessionExpired = ref(false)
  const isSigningOut = ref(false)
  /** People came back from the identity server's form, but no session could be opened. */
  const hasSignInFailed = ref(false)
  const adapter = shallowRef<Adapter | null>(null)
  const offlineAccessToken = ref<string | null>(null)
  /** The servers are unreachable: no requests until the service has confirmed the person again. */
  const isCutOff = ref(false)
  /** The stored tokens are used up: the session stays offline until the person signs in again. */
  const needsSignIn = ref(false)
  /** When the service confirmed the user's binding: `now` is this online session, `earlier` one before. */
  const confirmation = ref<'never' | 'earlier' | 'now'>('never')

  const authorizationScopeId = computed(() => user.value && buildAuthorizationScopeId(user.value))
  const durableAuthorizationScopeId = computed(() =>
    confirmation.value === 'never' ? null : authorizationScopeId.value,
  )
  const accessToken = computed(() =>
    authMode.value === 'offline' ? offlineAccessToken.value : (adapter.value?.token ?? null),
  )
  const isAuthenticated = computed(() =>
    authMode.value === 'offline' ? user.value !== null : adapter.value?.authenticated === true,
  )
  /** Signed in online, but the service hasn't confirmed yet whether as trainer or client. */
  const isUnconfirmed = computed(
    () => authMode.value === 'online' && user.value !== null && confirmation.value !== 'now',
  )

  return {
    user,
    authMode,
    isSessionExpired,
    isSigningOut,
    hasSignInFailed,
    adapter,
    offlineAccessToken,
    isCutOff,
    needsSignIn,
    confirmation,
    authorizationScopeId,
    durableAuthorizationScopeId,
    accessToken,
    isAuthenticated,
    isUnconfirmed,

    report: createRecoveryReport(),
    /** The stored tokens that this tab wrote or read last; null before that. */
    claim: null as StoredWebTokens | null,
    refreshTimer: undefined as ReturnType<typeof setTimeout> | undefined,
    recoveryTimer: undefined as ReturnType<typeof setTimeout> | undefined,
    starting: null as Promise<unknown> | null,
    refreshing: null as Promise<boolean> | null,
    recovering: null as Promise<void> | null,

    identityId(): string | null {
      return user.value?.identityId ?? null
    },
    /** Change the user only here: `endIdentity` cancels all work for the former person. */
    setUser(next: AuthUser | null): void {
      const scopeId = authorizationScopeId.value
      const isSamePerson = user.value?.identityId === next?.identityId
      const isSameScope = !scopeId || (next && buildAuthorizationScopeId(next)) === scopeId
      const hasLeft = user.value !== null && !(isSamePerson && isSameScope)
      if (hasLeft) confirmation.value = 'never'
      user.value = next
      if (hasLeft) endIdentity()
    },
    /** The adapter's token fields aren't reactive. */
    signalTokenChange(): void {
      triggerRef(adapter)
    },
  }
}

export type Session = ReturnType<typeof createSession>

/** Corrected by the known difference to the server's clock. */
export function secondsUntilExpiry(adapter: Adapter): number {
  return secondsLeft(adapter.tokenParsed) + (adapter.timeSkew ?? 0)
}
