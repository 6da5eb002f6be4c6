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

/** Who is signed in and how their session is held. */
export function createSession() {
  const user = shallowRef<AuthUser | null>(null)
  const authMode = ref<AuthMode>('online')
  const isSessionExpired = ref(false)
  const isSigningOut = ref(false)
  const adapter = shallowRef<Adapter | null>(null)
  const offlineAccessToken = ref<string | null>(null)
  /** The servers are away: nothing is sent until the service has said again who this is. */
  const isCutOff = ref(false)
  /** When the server said who the user is in the business: in this online session, or before it. */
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
  /** Signed in online, and the server has not said yet as whom. */
  const isUnconfirmed = computed(
    () => authMode.value === 'online' && user.value !== null && confirmation.value !== 'now',
  )

  return {
    user,
    authMode,
    isSessionExpired,
    isSigningOut,
    adapter,
    offlineAccessToken,
    isCutOff,
    confirmation,
    authorizationScopeId,
    durableAuthorizationScopeId,
    accessToken,
    isAuthenticated,
    isUnconfirmed,

    report: createRecoveryReport(),
    /** The stored tokens that this tab last wrote or took over. */
    claim: null as StoredWebTokens | null,
    refreshTimer: undefined as ReturnType<typeof setTimeout> | undefined,
    recoveryTimer: undefined as ReturnType<typeof setTimeout> | undefined,
    starting: null as Promise<unknown> | null,
    refreshing: null as Promise<boolean> | null,
    recovering: null as Promise<void> | null,

    identityId(): string | null {
      return user.value?.identityId ?? null
    },
    /** The one place where people come and go: whatever works for those who go ends with them. */
    setUser(next: AuthUser | null): void {
      const scopeId = authorizationScopeId.value
      const isSamePerson = user.value?.identityId === next?.identityId
      const isSameScope = !scopeId || (next && buildAuthorizationScopeId(next)) === scopeId
      const hasLeft = user.value !== null && !(isSamePerson && isSameScope)
      if (hasLeft) confirmation.value = 'never'
      user.value = next
      if (hasLeft) endIdentity()
    },
    /** The adapter keeps its tokens in plain fields. */
    signalTokenChange(): void {
      triggerRef(adapter)
    },
  }
}

export type Session = ReturnType<typeof createSession>

/** By the server's clock, as far as the adapter knows it. */
export function secondsUntilExpiry(adapter: Adapter): number {
  return secondsLeft(adapter.tokenParsed) + (adapter.timeSkew ?? 0)
}
