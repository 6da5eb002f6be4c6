import { defineStore } from 'pinia'
import { computed, shallowRef, watch } from 'vue'

import { getOpsForScope, onQueueChange, type Delivery, type OutboxOp } from '@/core/outbox'
import { findWorkoutScope } from '@/core/workoutPaths'
import { useAuthStore } from '@/identity/authStore'

import { readDelivered, storeDelivered } from './deliveredWrites'
import type { DeliveredWrite, ResultWrite } from './queuedWrite'

/** Writes leave one after another: several of them are read together. */
const PAUSE = 50

/**
 * The results that the signed-in person has recorded on this device, in any tab: those that wait here,
 * and those that the service has taken, of which its older answers know nothing. It outlives the pages,
 * so that each finds them known.
 */
export const useResultWrites = defineStore('resultWrites', () => {
  const auth = useAuthStore()
  const waiting = shallowRef<readonly OutboxOp[]>([])
  const delivered = shallowRef<readonly DeliveredWrite[]>([])
  let isReading = false
  let hasChanged = false

  async function read(): Promise<void> {
    const scope = auth.durableAuthorizationScopeId
    try {
      const stored = scope ? await getOpsForScope(scope) : []
      if (auth.durableAuthorizationScopeId === scope) waiting.value = stored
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

  /** What arrives in the meantime is known without. */
  async function remember(): Promise<void> {
    const scope = auth.durableAuthorizationScopeId
    const now = Date.now()
    const stored = scope ? await readDelivered(scope) : []
    if (auth.durableAuthorizationScopeId !== scope) return
    const earlier = stored.filter(({ deliveredAt }) => deliveredAt < now)
    delivered.value = [...earlier, ...delivered.value]
  }

  onQueueChange(() => void follow())
  watch(
    () => auth.durableAuthorizationScopeId,
    () => {
      waiting.value = []
      delivered.value = []
      void follow()
      void remember()
    },
    { immediate: true, flush: 'sync' },
  )

  return {
    all: computed((): readonly ResultWrite[] => [...delivered.value, ...waiting.value]),

    /** The service has taken it. One tab is enough to store that. */
    async keepDelivered(
      { op, serverId }: Omit<Delivery, 'op'> & { op: ResultWrite },
      isFromHere: boolean,
    ): Promise<void> {
      const scope = auth.durableAuthorizationScopeId
      if (!scope || !findWorkoutScope(op.path)) return
      const write = { ...op, serverId, deliveredAt: Date.now() }
      delivered.value = [...delivered.value, write]
      if (isFromHere) await storeDelivered(scope, write)
    },
  }
})
