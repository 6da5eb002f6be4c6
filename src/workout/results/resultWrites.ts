import { defineStore } from 'pinia'
import { computed, shallowRef, watch } from 'vue'

import { useStoredWrites, type Delivery } from '@/core/outbox'
import { onReturn } from '@/core/visit'
import { useAuthStore } from '@/identity/authStore'

import { findWorkoutScope } from '../paths'
import { readDelivered, storeDelivered } from './deliveredWrites'
import type { DeliveredWrite, ResultWrite } from './queuedWrite'

/**
 * The results that the signed-in person has recorded on this device, in any tab: those that wait here,
 * and those that the service has taken, of which its older answers know nothing. It outlives the pages,
 * so that each finds them known.
 */
export const useResultWrites = defineStore('resultWrites', () => {
  const auth = useAuthStore()
  const stored = useStoredWrites()
  const delivered = shallowRef<readonly DeliveredWrite[]>([])
  const waiting = computed(() =>
    stored.writes.filter(
      ({ authorizationScopeId }) => authorizationScopeId === auth.durableAuthorizationScopeId,
    ),
  )

  /** What arrives in the meantime is known without. */
  async function remember(): Promise<void> {
    const scope = auth.durableAuthorizationScopeId
    const now = Date.now()
    const kept = scope ? await readDelivered(scope) : []
    if (auth.durableAuthorizationScopeId !== scope) return
    const earlier = kept.filter(({ deliveredAt }) => deliveredAt < now)
    const later = delivered.value.filter(({ deliveredAt }) => deliveredAt >= now)
    delivered.value = [...earlier, ...later]
  }

  watch(
    () => auth.durableAuthorizationScopeId,
    () => {
      delivered.value = []
      void remember()
    },
    { immediate: true, flush: 'sync' },
  )

  onReturn(() => void remember())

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
