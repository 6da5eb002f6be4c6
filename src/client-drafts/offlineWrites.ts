import { HTTPError } from 'ky'

import type { ApiClient } from '@/core/http'
import { isRecord } from '@/core/isRecord'
import { sendWrite, type OutboxOp, type OutboxSendResult, type WriteKind } from '@/core/outbox'
import { pathTo } from '@/core/path'
import { queryKeys } from '@/core/queryKeys'
import type { ClientDraft } from '@/domain/client'

const { clientDrafts, clients } = queryKeys

/** The draft that a write belongs to; the write that creates it names it in its body. */
export function draftIdOfOp({ path, body }: Pick<OutboxOp, 'path' | 'body'>): string | null {
  const [root, draftId] = path.split('/')
  if (root !== 'client-drafts') return null
  if (draftId) return draftId
  return isRecord(body) && typeof body.id === 'string' ? body.id : null
}

/** A write tells what was changed here, and with it what an earlier one has still to tell. */
export const joinChanges = (earlier: unknown, newer: unknown): unknown =>
  isRecord(earlier) && isRecord(newer) ? { ...earlier, ...newer } : newer

const isCompletion = ({ path }: OutboxOp): boolean => path.endsWith('/intro/complete')

const isGone = (error: unknown): boolean =>
  error instanceof HTTPError && error.response.status === 404

/**
 * The service takes the content of an exercise as a whole: what was not changed here is as it has it now,
 * perhaps from another device.
 */
async function sendExercise(client: ApiClient, op: OutboxOp): Promise<OutboxSendResult> {
  const [, draftId = '', , , entryId] = op.path.split('/')
  const draft = await client.get(pathTo`client-drafts/${draftId}`).json<ClientDraft>()
  const entry = draft.introProtocol.entries.find(({ id }) => id === entryId)
  const { sets, note, order } = { ...entry, ...(isRecord(op.body) && op.body) }
  return sendWrite(client, { ...op, body: { sets, note, order } })
}

const isExerciseChange = ({ method, path }: OutboxOp): boolean =>
  method === 'PATCH' && path.includes('/intro/exercises/')

/** What trainers record of an intro workout, of somebody who is no client yet. */
export const draftWrites: WriteKind = {
  isOwn: (path) => /^client-drafts(?:\/|$)/.test(path),
  join: joinChanges,

  /**
   * They build on one another. A refused one waits for the user and holds up nothing but the
   * completion, which comes last, also after what is put right later.
   */
  waitsFor(op, other) {
    const draftId = draftIdOfOp(op)
    if (draftId === null || draftId !== draftIdOfOp(other) || isCompletion(other)) return false
    const isOnItsWay = other.status === 'pending' || other.status === 'syncing'
    return isCompletion(op) || (isOnItsWay && other.capturedAt < op.capturedAt)
  },

  /** An exercise that never arrived, or was deleted before a lost answer, is as gone as it should be. */
  send: (client, op) =>
    (isExerciseChange(op) ? sendExercise : sendWrite)(client, op).catch((error: unknown) => {
      if (op.method === 'DELETE' && isGone(error)) return { kind: 'already-exists' }
      throw error
    }),

  listStaleKeys(op) {
    const draftId = draftIdOfOp(op)
    const detail = draftId ? [clientDrafts.detail(draftId)] : []
    return [clientDrafts.all(), ...detail, clients.all()]
  },
}
