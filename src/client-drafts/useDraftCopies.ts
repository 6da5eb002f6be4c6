import { replaceEqualDeep } from '@tanstack/vue-query'
import { defineStore } from 'pinia'
import { computed, ref, shallowReactive, watch } from 'vue'

import { useStoredWrites } from '@/core/outbox'
import type { ClientDraftSyncState } from '@/domain/client'
import { useAuthStore } from '@/identity/authStore'

import { copyChange, readCopies, type DraftCopy } from './deviceCopies'
import { draftIdOfOp } from './offlineWrites'
import { recoverTyped } from './typedChanges'

async function readAll(scope: string): Promise<DraftCopy[]> {
  await recoverTyped()
  return readCopies(scope)
}

/** What this device has of the signed-in trainer's drafts, as it is now, in every tab. */
export const useDraftCopies = defineStore('draftCopies', () => {
  const auth = useAuthStore()
  const stored = useStoredWrites()
  const copies = shallowReactive(new Map<string, DraftCopy>())
  const isRead = ref(false)

  /** Tabs and readings may tell of an older one late. */
  function put(copy: DraftCopy): void {
    const known = copies.get(copy.draft.id)
    if (known && known.revision >= copy.revision) return
    // What has not changed stays the same object, so that screens draw only the rest anew.
    copies.set(copy.draft.id, replaceEqualDeep(known, copy))
  }

  async function read(scope: string | null): Promise<void> {
    copies.clear()
    isRead.value = false
    const found = scope ? await readAll(scope).catch(() => []) : []
    if (scope !== auth.durableAuthorizationScopeId) return
    found.forEach(put)
    isRead.value = true
  }

  watch(() => auth.durableAuthorizationScopeId, read, { immediate: true, flush: 'sync' })
  copyChange.listen(({ scope, draftId, copy }) => {
    if (scope !== auth.durableAuthorizationScopeId) return
    if (copy) put(copy)
    else copies.delete(draftId)
  })

  /** Of this trainer's drafts, those that wait for the service. */
  const writes = computed(() =>
    stored.writes.filter(
      (op) =>
        op.authorizationScopeId === auth.durableAuthorizationScopeId && draftIdOfOp(op) !== null,
    ),
  )

  const syncStates = computed(() => {
    const states = new Map<string, ClientDraftSyncState>()
    for (const { draft, unqueued } of copies.values()) {
      if (unqueued.length > 0) states.set(draft.id, 'pending')
    }
    for (const op of writes.value) {
      const draftId = draftIdOfOp(op) ?? ''
      if (op.status === 'failed') states.set(draftId, 'failed')
      else if (!states.has(draftId)) states.set(draftId, 'pending')
    }
    return states
  })

  return {
    copies: copies as ReadonlyMap<string, DraftCopy>,
    /** Until then nobody knows what the device has. */
    isRead,
    writes,
    /** Drafts without one have arrived. */
    syncStates,
  }
})
