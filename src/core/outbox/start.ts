import type { QueryClient } from '@tanstack/vue-query'
import { watch } from 'vue'

import { useConnectivity } from '../connectivity'
import { createPasses, type PassResult } from '../createPasses'
import { apiClient, type ApiClient } from '../http'
import { hasTabLocks } from '../tabLock'
import { CacheRefresh } from './cacheRefresh'
import { delivery } from './changes'
import { drainOutbox, withOutboxDrainLock } from './drain'
import { createOutboxSender } from './sender'
import { installOutboxSync, requestOutboxSync } from './sync'
import { recoverStaleSyncingOps } from './transitions'
import type { OutboxOwner } from './types'

/** Implemented by the auth store. */
export interface OutboxSession {
  readonly user: { readonly identityId: string } | null
  readonly authorizationScopeId: string | null
  /** Owner of the writes stored on the device; null until the service has confirmed who is signed in. */
  readonly durableAuthorizationScopeId: string | null
  readonly isAuthorizationScopeVerifiedOnline: boolean
  readonly accessToken: string | null
  readonly authMode: 'online' | 'offline'
}

const PASS_INTERVAL = 30_000
const NOTHING: PassResult = { count: 0, isBackingOff: false }

let isHeld = (): boolean => false

/** Pauses sending, for example while a phone that wakes up has expired tokens. */
export function holdOutbox(isHeldNow: () => boolean): void {
  isHeld = isHeldNow
}

/** Sends queued writes whenever their owner is signed in and the service is reachable. */
export function startOutboxSync(
  session: OutboxSession,
  queryClient: QueryClient,
  client: ApiClient = apiClient,
): void {
  const { status, onReconnect } = useConnectivity()
  const cache = new CacheRefresh(queryClient)

  const send = createOutboxSender(client, {
    getAuthContext: () => ({
      accessToken: session.accessToken,
      authorizationScopeId: session.authorizationScopeId,
      authMode: session.authMode,
      identityId: session.user?.identityId ?? null,
    }),
  })

  /** The person whose writes can be sent now; else null. */
  function findOwner(): OutboxOwner | null {
    if (isHeld()) return null
    const { authMode, user, durableAuthorizationScopeId: authorizationScopeId } = session
    const isOnline = authMode === 'online' && status.value === 'online'
    const isVerified = session.isAuthorizationScopeVerifiedOnline
    if (!isOnline || !isVerified || !user || !authorizationScopeId) return null
    return { identityId: user.identityId, authorizationScopeId }
  }

  async function drainOutboxForCurrentScope(): Promise<PassResult> {
    const owner = findOwner()
    if (!owner) return NOTHING
    const pass = await withOutboxDrainLock(async () => {
      await recoverStaleSyncingOps(hasTabLocks())
      return drainOutbox(send, owner, {
        canContinue: () => findOwner()?.authorizationScopeId === owner.authorizationScopeId,
        onSynced(op, result) {
          if (result.kind === 'created') delivery.send({ op, serverId: result.serverId })
          cache.invalidateAfterSync(op)
        },
      }).finally(() => cache.flush())
    })
    return pass ?? NOTHING
  }

  installOutboxSync(() =>
    createPasses({
      canBegin: () => findOwner() !== null,
      pass: drainOutboxForCurrentScope,
      onReconnect,
      intervalMs: PASS_INTERVAL,
    }),
  )

  const readCircumstances = () => [
    session.authMode,
    session.user?.identityId,
    session.durableAuthorizationScopeId,
    session.isAuthorizationScopeVerifiedOnline,
    status.value,
  ]
  watch(readCircumstances, async (circumstances) => {
    if (!findOwner()) return
    await requestOutboxSync()
    // The first request may have joined a running pass for the former person.
    await new Promise((resolve) => setTimeout(resolve))
    const now = readCircumstances()
    if (circumstances.every((value, index) => value === now[index])) await requestOutboxSync()
  })
}
