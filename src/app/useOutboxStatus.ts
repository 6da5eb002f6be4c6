/*
 * Combines the signed-in person's scope with the stored writes into a reactive summary, and offers
 * actions that change those writes. The actions run through one helper, which refreshes the stored
 * writes afterwards, so the summary follows from the store and is not adjusted by hand.
 */
import { computed, ref } from 'vue'

import {
  acknowledgeEarlierWrites,
  dropOps,
  readOutboxStatus,
  requestOutboxSync,
  retryFailedVisibleOps,
  useStoredWrites,
  type OutboxOp,
} from '@/core/outbox'
import { useAuthStore } from '@/identity/authStore'

import './offlineWrites'

const NOBODY = { identityId: '', authorizationScopeId: '' }

/** The unsent writes of the signed-in person, with actions to retry or discard them. */
export function useOutboxStatus() {
  const auth = useAuthStore()
  const stored = useStoredWrites()
  const getScope = (): string | null => auth.durableAuthorizationScopeId
  const isRetrying = ref(false)

  // Unless both the user and the scope are known, the status is read for the placeholder owner.
  const summary = computed(() => {
    const { user, durableAuthorizationScopeId: authorizationScopeId } = auth
    const isKnown = user && authorizationScopeId
    const owner = isKnown ? { identityId: user.identityId, authorizationScopeId } : NOBODY
    return readOutboxStatus(stored.writes, owner)
  })

  // Does nothing without a scope. A failed write doesn't reject, so callers can continue after it.
  async function change(write: (scope: string) => Promise<unknown>): Promise<void> {
    const scope = getScope()
    if (!scope) return
    try {
      await write(scope)
    } catch {
      // The store has logged the error, and the refresh shows the remaining writes.
    }
    await stored.refresh()
  }

  // A second call during a running retry returns at once.
  async function retryFailed(): Promise<void> {
    if (isRetrying.value) return
    isRetrying.value = true
    // Passes the getter along with the scope, so that the current scope can be read again during
    // the retry.
    await change((scope) =>
      retryFailedVisibleOps(scope, { getCurrentScope: getScope, requestSync: requestOutboxSync }),
    )
    isRetrying.value = false
  }

  return {
    summary,
    isRetrying,
    storageUnavailable: computed(() => stored.isUnreadable),
    refresh: stored.refresh,
    retryFailed,
    drop: (ops: readonly OutboxOp[]) => change(() => dropOps(ops)),
    acknowledge: () =>
      change(async () => {
        const { earlierWrites } = summary.value
        if (earlierWrites) await acknowledgeEarlierWrites(earlierWrites)
      }),
  }
}
