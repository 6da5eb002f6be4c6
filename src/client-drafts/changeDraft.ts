import type { ClientDraft } from '@/domain/client'

import { changeCopy, type DraftCopy } from './deviceCopies'
import type { DraftChange } from './draftChanges'
import { joinChanges } from './offlineWrites'

/** With the write, in one go: whatever ends the tab now, both are there or neither. */
export function withChange(former: DraftCopy | undefined, { draft, write }: DraftChange) {
  const { changedAt: last = 0, unqueued = [] } = former ?? {}
  const changedAt = Math.max(Date.now(), last + 1) // their order is that in which they are sent
  const replaced = [write.dedupeKey, ...(write.makesPointless ?? [])]
  const others = unqueued.filter(({ dedupeKey }) => !replaced.includes(dedupeKey))
  const earlier = unqueued.find(({ dedupeKey }) => dedupeKey === write.dedupeKey)
  const body = joinChanges(earlier?.body, write.body)
  const captured = { ...write, body, capturedAt: new Date(changedAt).toISOString() }
  return { draft, changedAt, unqueued: [...others, captured] }
}

/** Changes the draft as the device has it at that moment, not as a screen has drawn it. */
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
