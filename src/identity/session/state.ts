import { computed, ref, shallowRef, triggerRef } from 'vue'

import {
  buildAuthorizationScopeId,
  buildRequestOwnerKey,
  type AuthorizationVerificationState,
  type UserType,
} from '@/domain/authorizationScope'

import type { Adapter } from '../identityServer'
import { secondsLeft, type TokenIdentity } from '../jwt'
import type { StoredWebTokens } from '../webTokenStorage'
import { createRecoveryReport } from './recoveryReport'

export interface AuthUser extends TokenIdentity {
  businessUserId: string | null
  trainerId: string | null
  clientId: string | null
  userType: UserType | null
  tenantId: string | null
  permissions: string[]
  avatarUrl: string | null
}

export type AuthMode = 'online' | 'offline'

/**
 * Who is signed in and how the session is held, with the counters by which work that waited finds
 * out that the session has moved on.
 */
export function createSession() {
  const user = shallowRef<AuthUser | null>(null)
  const authMode = ref<AuthMode>('online')
  const isSessionExpired = ref(false)
  const adapter = shallowRef<Adapter | null>(null)
  const offlineAccessToken = ref<string | null>(null)
  const generation = ref(0)
  const verification = ref<AuthorizationVerificationState>('unverified')

  const authorizationScopeId = computed(() => user.value && buildAuthorizationScopeId(user.value))
  const isVerifiedOnline = computed(
    () => authMode.value === 'online' && verification.value === 'online-verified',
  )
  const isCachedOffline = computed(
    () => authMode.value === 'offline' && verification.value === 'offline-cached',
  )
  const durableAuthorizationScopeId = computed(() =>
    isVerifiedOnline.value || isCachedOffline.value ? authorizationScopeId.value : null,
  )
  const requestOwnerKey = computed(() =>
    buildRequestOwnerKey(
      generation.value,
      verification.value,
      user.value?.identityId ?? null,
      authorizationScopeId.value,
    ),
  )
  const accessToken = computed(() =>
    authMode.value === 'offline' ? offlineAccessToken.value : (adapter.value?.token ?? null),
  )
  const isAuthenticated = computed(() =>
    authMode.value === 'offline' ? user.value !== null : adapter.value?.authenticated === true,
  )

  return {
    user,
    authMode,
    isSessionExpired,
    adapter,
    offlineAccessToken,
    generation,
    verification,
    authorizationScopeId,
    isVerifiedOnline,
    durableAuthorizationScopeId,
    requestOwnerKey,
    accessToken,
    isAuthenticated,

    report: createRecoveryReport(),
    /** The stored tokens that this tab last wrote or took over. */
    claim: null as StoredWebTokens | null,
    /** Moves whenever an operation replaces or ends the session. */
    epoch: 0,
    /** Moves whenever a running attempt to get back online is overtaken. */
    recoveryGeneration: 0,
    refreshTimer: undefined as ReturnType<typeof setTimeout> | undefined,
    recoveryTimer: undefined as ReturnType<typeof setTimeout> | undefined,
    refreshing: null as Promise<boolean> | null,
    recovering: null as Promise<boolean> | null,
    /** The start or recovery under way: the next attempt waits for it. */
    operation: null as Promise<unknown> | null,

    identityId(): string | null {
      return user.value?.identityId ?? null
    },
    /** Everything captured before is from now on another session's. */
    step(next: AuthorizationVerificationState): void {
      generation.value += 1
      verification.value = next
    },
    advanceEpoch(): number {
      this.epoch += 1
      return this.epoch
    },
    cancelRecovery(): void {
      this.recoveryGeneration += 1
      clearTimeout(this.recoveryTimer)
      this.recoveryTimer = undefined
    },
    cancelRefresh(): void {
      clearTimeout(this.refreshTimer)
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
