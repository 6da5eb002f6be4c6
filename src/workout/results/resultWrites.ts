import { defineStore } from 'pinia'
import { computed, shallowRef, watch } from 'vue'

import { useStoredWrites, type Delivery } from '@/core/outbox'
import { onReturn } from '@/core/visit'
import { useAuthStore } from '@/identity/authStore'

import { findWorkoutScope } from '../paths'
import { forgetDelivered, readDelivered, storeDelivered } from './deliveredWrites'
import type { DeliveredWrite, ResultWrite } from './queuedWrite'

/**
 * The workout writes of the signed-in person from all tabs of this device: queued ones, and delivered
 * ones that cached answers of the service lack. A store, so that every page has them at once.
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

  /** Loads the delivered writes; those delivered while it runs are added by `keepDelivered`. */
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

    /** Adds a delivered write. Only the tab that sent it stores it on the device. */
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

    async forgetDelivered(isMeant: (write: DeliveredWrite) => boolean): Promise<void> {
      const scope = auth.durableAuthorizationScopeId
      if (!scope) return
      delivered.value = delivered.value.filter((write) => !isMeant(write))
      await forgetDelivered(scope, (await readDelivered(scope)).filter(isMeant))
    },
  }
})
