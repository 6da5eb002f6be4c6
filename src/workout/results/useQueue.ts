import { createSharedComposable } from '@vueuse/core'
import { onScopeDispose, shallowRef, watch } from 'vue'

import { getOpsForScope, onQueueChange, type OutboxOp } from '@/core/outbox'
import { useAuthStore } from '@/identity/authStore'

/** Writes leave one after another: a long queue must not be read all the time meanwhile. */
const SHORTEST_PAUSE = 50

/** The writes of the signed-in person that wait on this device, as they are now, in every tab. */
export const useQueue = createSharedComposable(() => {
  const auth = useAuthStore()
  const ops = shallowRef<readonly OutboxOp[]>([])
  let isReading = false
  let hasChanged = false

  async function read(): Promise<void> {
    const scope = auth.durableAuthorizationScopeId
    try {
      const stored = scope ? await getOpsForScope(scope) : []
      if (auth.durableAuthorizationScopeId === scope) ops.value = stored
    } catch {
      // the store has logged it; what was read last stays
    }
  }

  async function follow(): Promise<void> {
    hasChanged = true
    if (isReading) return
    isReading = true
    while (hasChanged) {
      hasChanged = false
      const startedAt = performance.now()
      // eslint-disable-next-line no-await-in-loop -- one after another on purpose
      await read()
      const pause = Math.max(SHORTEST_PAUSE, 3 * (performance.now() - startedAt))
      // eslint-disable-next-line no-await-in-loop
      await new Promise((resolve) => setTimeout(resolve, pause))
    }
    isReading = false
  }

  onScopeDispose(onQueueChange(() => void follow()))
  watch(
    () => auth.durableAuthorizationScopeId,
    () => {
      ops.value = []
      void follow()
    },
    { immediate: true, flush: 'sync' },
  )
  return ops
})
