import { createSharedComposable } from '@vueuse/core'
import { onScopeDispose, shallowRef, watch } from 'vue'

import { getOpsForScope, onQueueChange, type OutboxOp } from '@/core/outbox'
import { useAuthStore } from '@/identity/authStore'

/** Writes leave one after another: several of them are read together. */
const PAUSE = 50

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
      // eslint-disable-next-line no-await-in-loop -- one after another on purpose
      await read()
      // eslint-disable-next-line no-await-in-loop
      await new Promise((resolve) => setTimeout(resolve, PAUSE))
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
