import { isRecord } from '@/core/isRecord'
import type { OutboxOp, WriteKind } from '@/core/outbox'
import { queryKeys } from '@/core/queryKeys'

const { clientDrafts, clients } = queryKeys

/** The draft that a write belongs to; the write that creates it names it in its body. */
export function draftIdOfOp({ path, body }: Pick<OutboxOp, 'path' | 'body'>): string | null {
  const [root, draftId] = path.split('/')
  if (root !== 'client-drafts') return null
  if (draftId) return draftId
  return isRecord(body) && typeof body.id === 'string' ? body.id : null
}

/** What trainers record of an intro workout, of somebody who is no client yet. */
export const draftWrites: WriteKind = {
  isOwn: (path) => /^client-drafts(?:\/|$)/.test(path),

  /** They build on one another. A refused one waits for the user and holds up nobody. */
  waitsFor: (op, other) =>
    other.capturedAt < op.capturedAt &&
    (other.status === 'pending' || other.status === 'syncing') &&
    draftIdOfOp(op) !== null &&
    draftIdOfOp(op) === draftIdOfOp(other),

  listStaleKeys(op) {
    const draftId = draftIdOfOp(op)
    const detail = draftId ? [clientDrafts.detail(draftId)] : []
    return [clientDrafts.all(), ...detail, clients.all()]
  },
}
