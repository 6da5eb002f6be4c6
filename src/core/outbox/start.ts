import type { QueryClient } from '@tanstack/vue-query'
import { watch } from 'vue'

import { useConnectivity } from '../connectivity'
import { apiClient, type ApiClient } from '../http'
import { hasTabLocks } from '../tabLock'
import { CacheRefresh } from './cacheRefresh'
import { delivery } from './changes'
import { drainOutbox, withOutboxDrainLock, type DrainResult } from './drain'
import { createOutboxSender } from './sender'
import { createOutboxSync, installOutboxSync, requestOutboxSync } from './sync'
import { recoverStaleSyncingOps } from './transitions'
import type { OutboxOwner } from './types'

/** What the outbox needs of the signed-in session; the auth store provides it. */
export interface OutboxSession {
  readonly user: { readonly identityId: string } | null
  readonly authorizationScopeId: string | null
  /** The confirmed scope, under which writes are kept on the device. */
  readonly durableAuthorizationScopeId: string | null
  readonly isAuthorizationScopeVerifiedOnline: boolean
  readonly accessToken: string | null
  readonly authMode: 'online' | 'offline'
}

const PASS_INTERVAL = 30_000
const NOTHING: DrainResult = { count: 0, isBackingOff: false }

let isHeld = (): boolean => false

/** A phone that wakes up may still have the token of yesterday: nothing is sent with it. */
export function holdOutbox(isHeldNow: () => boolean): void {
  isHeld = isHeldNow
}

/** Sends what waits on this device whenever its owner is signed in and the server within reach. */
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

  /** Whose writes may be sent now. */
  function findOwner(): OutboxOwner | null {
    if (isHeld()) return null
    const { authMode, user, durableAuthorizationScopeId: authorizationScopeId } = session
    const isOnline = authMode === 'online' && status.value === 'online'
    const isVerified = session.isAuthorizationScopeVerifiedOnline
    if (!isOnline || !isVerified || !user || !authorizationScopeId) return null
    return { identityId: user.identityId, authorizationScopeId }
  }

  async function drainOutboxForCurrentScope(): Promise<DrainResult> {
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
    createOutboxSync({
      canDrain: () => findOwner() !== null,
      drain: drainOutboxForCurrentScope,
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
    // The pass that was joined may have been another owner's.
    await new Promise((resolve) => setTimeout(resolve))
    const now = readCircumstances()
    if (circumstances.every((value, index) => value === now[index])) await requestOutboxSync()
  })
}
