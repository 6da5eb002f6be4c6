import { isRecord } from '@/core/isRecord'
import type { OutboxOp } from '@/core/outbox'
import type { ClientDraft } from '@/domain/client'

export interface DraftRefusal {
  id: string
  /** What was refused, in the words of the screen. */
  subject: string
  reason: string
}

function findEntryId({ path, body }: OutboxOp): string | undefined {
  const [, , , part, entryId] = path.split('/')
  if (part !== 'exercises') return undefined
  if (entryId) return entryId
  return isRecord(body) && typeof body.entryId === 'string' ? body.entryId : undefined
}

export function describeRefusal(op: OutboxOp, draft: ClientDraft | null | undefined): DraftRefusal {
  const entryId = findEntryId(op)
  const entry = draft?.introProtocol.entries.find(({ id }) => id === entryId)
  return {
    id: op.opId,
    subject: entry?.exercise.exerciseName ?? 'Данные клиента',
    reason: op.lastError ?? 'Ошибка синхронизации',
  }
}
