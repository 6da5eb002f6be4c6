import type { ClientDraft } from '@/domain/client'

import { changeCopy, type DraftCopy } from './deviceCopies'
import type { DraftChange } from './draftChanges'
import { joinChanges } from './offlineWrites'

/** Draft and write are stored in one record, so that a tab closed at this moment leaves both or neither. */
export function withChange(former: DraftCopy | undefined, { draft, write }: DraftChange) {
  const { changedAt: last = 0, unqueued = [] } = former ?? {}
  const changedAt = Math.max(Date.now(), last + 1) // unique and ascending, since writes are sent in this order
  const replaced = [write.dedupeKey, ...(write.makesPointless ?? [])]
  const others = unqueued.filter(({ dedupeKey }) => !replaced.includes(dedupeKey))
  const earlier = unqueued.find(({ dedupeKey }) => dedupeKey === write.dedupeKey)
  const body = joinChanges(earlier?.body, write.body)
  const captured = { ...write, body, capturedAt: new Date(changedAt).toISOString() }
  return { draft, changedAt, unqueued: [...others, captured] }
}

/** Applies the change to the stored draft, which may be newer than the one on the screen. */
export async function changeDraft(
  scope: string,
  draftId: string,
  change: (draft: ClientDraft) => DraftChange | undefined,
): Promise<void> {
  await changeCopy(scope, draftId, (copy) => {
    if (!copy) throw new Error('Черновик вводной не найден локально')
    const changed = change(copy.draft)
    return changed ? withChange(copy, changed) : copy
  })
}
