import { HTTPError } from 'ky'

import type { ApiClient } from '@/core/http'
import { isRecord } from '@/core/isRecord'
import {
  isStillAheadOf,
  sendWrite,
  type OutboxOp,
  type OutboxSendResult,
  type WriteKind,
} from '@/core/outbox'
import { pathTo } from '@/core/path'
import { queryKeys } from '@/core/queryKeys'
import type { ClientDraft, IntroEntry } from '@/domain/client'

import {
  applyEntryChanges,
  isOverwritten,
  joinEntryChanges,
  readEntryChanges,
} from './entryChanges'

const { clientDrafts, clients } = queryKeys

/** The write's draft. The write that creates a draft has the id in its body instead of the path. */
export function draftIdOfOp({ path, body }: Pick<OutboxOp, 'path' | 'body'>): string | null {
  const [root, draftId] = path.split('/')
  if (root !== 'client-drafts') return null
  if (draftId) return draftId
  return isRecord(body) && typeof body.id === 'string' ? body.id : null
}

/** Writes contain changes only, so an unsent earlier one is merged into the newer one. */
export function joinChanges(earlier: unknown, newer: unknown): unknown {
  if (!isRecord(earlier) || !isRecord(newer)) return newer
  const content = joinEntryChanges(readEntryChanges(earlier), readEntryChanges(newer))
  return { ...earlier, ...newer, ...content }
}

export function entryIdOfOp({ path, body }: OutboxOp): string | undefined {
  const [, , , part, entryId] = path.split('/')
  if (part !== 'exercises') return undefined
  if (entryId) return entryId
  return isRecord(body) && typeof body.entryId === 'string' ? body.entryId : undefined
}

/** Whether `op` must never overtake `other`: that one creates the draft, or is of the same exercise. */
function mustFollow(op: OutboxOp, other: OutboxOp): boolean {
  const entryId = entryIdOfOp(other)
  return other.path === 'client-drafts' || (entryId !== undefined && entryId === entryIdOfOp(op))
}

const isCompletion = ({ path }: OutboxOp): boolean => path.endsWith('/intro/complete')

const isGone = (error: unknown): boolean =>
  error instanceof HTTPError && error.response.status === 404

const MOST_ATTEMPTS = 3

/**
 * The service replaces an exercise's content as a whole, so the changes are laid over the stored content.
 * When another device does the same at the same moment, what it has overwritten is sent again.
 */
async function sendExercise(client: ApiClient, op: OutboxOp): Promise<OutboxSendResult> {
  const [, draftId = '', , , entryId] = op.path.split('/')
  const changes = readEntryChanges(op.body)

  async function readEntry(): Promise<IntroEntry | undefined> {
    const draft = await client.get(pathTo`client-drafts/${draftId}`).json<ClientDraft>()
    return draft.introProtocol.entries.find(({ id }) => id === entryId)
  }

  async function send(stored: IntroEntry | undefined, attempt = 1): Promise<OutboxSendResult> {
    const content = applyEntryChanges(stored ?? { sets: [], note: null }, changes)
    const result = await sendWrite(client, { ...op, body: { ...content, order: stored?.order } })
    // The write has arrived, whatever becomes of this reading: sent again, it could replace newer content.
    const now = await readEntry().catch(() => undefined)
    const isLost = stored && now && isOverwritten(changes, stored, now)
    return isLost && attempt < MOST_ATTEMPTS ? send(now, attempt + 1) : result
  }
  return send(await readEntry())
}

const isExerciseChange = ({ method, path }: OutboxOp): boolean =>
  method === 'PATCH' && path.includes('/intro/exercises/')

/** Writes to a draft: personal data and the results of its intro workout. */
export const draftWrites: WriteKind = {
  isOwn: (path) => /^client-drafts(?:\/|$)/.test(path),
  join: joinChanges,

  /**
   * Writes of a draft are sent in order. One that is refused or that the service fails at doesn't hold up the
   * others, except for what depends on it, and for the completion, which must be the last one.
   */
  waitsFor(op, other) {
    const draftId = draftIdOfOp(op)
    if (draftId === null || draftId !== draftIdOfOp(other) || isCompletion(other)) return false
    if (isCompletion(op)) return true
    return isStillAheadOf(other, op) && (!other.serverErrors || mustFollow(op, other))
  },

  /** A 404 for a deletion is a success: the exercise never arrived, or the first answer was lost. */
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
