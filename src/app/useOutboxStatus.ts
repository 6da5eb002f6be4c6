import { useIntervalFn } from '@vueuse/core'
import { reactive, ref, toRefs } from 'vue'

import {
  acknowledgeEarlierWrites,
  dropObsoleteOps,
  readOutboxStatus,
  requestOutboxSync,
  retryFailedVisibleOps,
  type OutboxStatusSummary,
} from '@/core/outbox'
import { useAuthStore } from '@/identity/authStore'

import './offlineWrites'

const POLL_INTERVAL = 3000
const EMPTY: OutboxStatusSummary = {
  expiredMediaCount: 0,
  failedCount: 0,
  failedError: null,
  obsoleteCount: 0,
  pendingCount: 0,
  earlierWrites: null,
}

/** What the outbox still holds for the signed-in person. */
export function useOutboxStatus() {
  const auth = useAuthStore()
  const getScope = (): string | null => auth.durableAuthorizationScopeId
  const summary = reactive({ ...EMPTY })
  const isRetrying = ref(false)
  const storageUnavailable = ref(false)

  async function refresh(): Promise<void> {
    const scope = getScope()
    const { user } = auth
    let read = EMPTY
    let isReadable = true
    try {
      if (scope && user) {
        const { identityId } = user
        read = await readOutboxStatus({ identityId, authorizationScopeId: scope })
      }
    } catch {
      isReadable = false // the store has logged it
    }
    if (getScope() !== scope) return
    if (isReadable) Object.assign(summary, read)
    storageUnavailable.value = !isReadable
  }

  async function retryFailed(): Promise<void> {
    const scope = getScope()
    if (isRetrying.value || !scope) return
    isRetrying.value = true
    try {
      await retryFailedVisibleOps(scope, {
        getCurrentScope: getScope,
        requestSync: requestOutboxSync,
      })
    } catch {
      // the store has logged it, and the refresh shows what is left
    } finally {
      await refresh()
      isRetrying.value = false
    }
  }

  async function change(write: () => Promise<void>): Promise<void> {
    try {
      await write()
    } catch {
      // the store has logged it, and the refresh shows what is left
    }
    await refresh()
  }

  const acknowledge = () =>
    change(async () => {
      if (summary.earlierWrites) await acknowledgeEarlierWrites(summary.earlierWrites)
    })

  const dropObsolete = () =>
    change(async () => {
      const scope = getScope()
      if (scope) await dropObsoleteOps(scope)
    })

  useIntervalFn(refresh, POLL_INTERVAL, { immediateCallback: true })

  return {
    ...toRefs(summary),
    isRetrying,
    storageUnavailable,
    refresh,
    retryFailed,
    dropObsolete,
    acknowledge,
  }
}
