/*
 * Puts a failed outbox write into words for the screen. The draft only supplies the exercise's
 * name: without a draft or a matching entry, the subject falls back to the client's data.
 */
import type { OutboxOp } from '@/core/outbox'
import type { ClientDraft } from '@/domain/client'

import { entryIdOfOp } from './offlineWrites'

export interface DraftRefusal {
  id: string
  /** What was refused, in the words of the screen. */
  subject: string
  reason: string
}

export function describeRefusal(op: OutboxOp, draft: ClientDraft | null | undefined): DraftRefusal {
  const entryId = entryIdOfOp(op)
  const entry = draft?.introProtocol.entries.find(({ id }) => id === entryId)
  return {
    id: op.opId,
    subject: entry?.exercise.exerciseName ?? 'Данные клиента',
    reason: op.lastError ?? 'Ошибка синхронизации',
  }
}
