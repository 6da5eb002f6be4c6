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

/** The device's copies of the signed-in trainer's drafts, kept up to date across tabs. */
export const useDraftCopies = defineStore('draftCopies', () => {
  const auth = useAuthStore()
  const stored = useStoredWrites()
  const copies = shallowReactive(new Map<string, DraftCopy>())
  const isRead = ref(false)

  /** Ignores older revisions, which other tabs or reads may deliver late. */
  function put(copy: DraftCopy): void {
    const known = copies.get(copy.draft.id)
    if (known && known.revision >= copy.revision) return
    // Unchanged parts stay the same objects, so that only changed ones are rendered again.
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

  /** The trainer's unsent writes to drafts. */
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
    /** False until the device's copies have been read. */
    isRead,
    writes,
    /** The state of unsent changes by draft id; synchronised drafts are missing. */
    syncStates,
  }
})
