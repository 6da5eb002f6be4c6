import { defineStore } from 'pinia'
import { readonly, ref } from 'vue'

import { registerIdentityBoundStore } from '@/core/identityChange'

interface Neighbours {
  prev: string | null
  next: string | null
  /** From 0; −1 for a client who isn't in the list. */
  index: number
  total: number
}

/** The clients of the last opened list, for the buttons "previous" and "next" on a client's card. */
export const useClientNavigation = defineStore('clientNavigation', () => {
  const clientIds = ref<readonly string[]>([])

  function setClientIds(ids: readonly string[]): void {
    clientIds.value = [...ids]
  }

  function getAdjacentIds(id: string): Neighbours {
    const index = clientIds.value.indexOf(id)
    if (index === -1) return { prev: null, next: null, index, total: 0 }
    return {
      prev: clientIds.value[index - 1] ?? null,
      next: clientIds.value[index + 1] ?? null,
      index,
      total: clientIds.value.length,
    }
  }

  registerIdentityBoundStore('clientNavigation', () => setClientIds([]))

  return { clientIds: readonly(clientIds), setClientIds, getAdjacentIds }
})
