import { findKind, type WriteContent } from './kinds'
import type { MediaReplayDeadline, OutboxOp } from './types'

/** Milliseconds after its capture in which a write may still refer to uploaded files. */
const REPLAY_WINDOW = 720 * 60 * 60 * 1000

const opAttachmentStorageKeys = (write: WriteContent): string[] =>
  findKind(write)?.files?.listStorageKeys(write) ?? []

/** The write's files are gone from the storage and must be attached again. */
export const asExpired = (op: OutboxOp): OutboxOp => ({
  ...op,
  status: 'expired',
  lastError: findKind(op)?.files?.expiredMessage ?? null,
})

function mediaReplayDeadline(capturedAt: string): string {
  const time = Date.parse(capturedAt)
  return Number.isNaN(time) ? '' : new Date(time + REPLAY_WINDOW).toISOString()
}

export function isMediaReplayExpired(op: OutboxOp, now: number): boolean {
  return opAttachmentStorageKeys(op).some((storageKey) => {
    const known = op.mediaReplayDeadlines?.find((each) => each.storageKey === storageKey)
    const deadline = Date.parse(known?.expiresAt ?? mediaReplayDeadline(op.capturedAt))
    return !(now < deadline) // `NaN` counts as expired, too
  })
}

/**
 * Files keep the deadline of the first write that contained them. A file added to a queued write without
 * being in `freshKeys` has an unknown age, and counts as expired.
 */
export function computeMediaReplayDeadlines(
  existing: OutboxOp | undefined,
  path: string,
  body: unknown,
  capturedAt: string,
  freshKeys: readonly string[] = [],
): MediaReplayDeadline[] | undefined {
  const storageKeys = opAttachmentStorageKeys({ path, body })
  if (storageKeys.length === 0 && !existing?.mediaReplayDeadlines) return undefined

  const deadlines = new Map<string, string>()
  for (const { storageKey, expiresAt } of existing?.mediaReplayDeadlines ?? []) {
    if (storageKey !== '' && !deadlines.has(storageKey)) deadlines.set(storageKey, expiresAt)
  }
  const earlierKeys = existing ? opAttachmentStorageKeys(existing) : []
  for (const storageKey of storageKeys) {
    if (deadlines.has(storageKey)) continue
    const isNew = !existing || freshKeys.includes(storageKey)
    const unknown = isNew ? mediaReplayDeadline(capturedAt) : ''
    const isEarlier = existing && earlierKeys.includes(storageKey)
    deadlines.set(storageKey, isEarlier ? mediaReplayDeadline(existing.capturedAt) : unknown)
  }
  return [...deadlines].map(([storageKey, expiresAt]) => ({ storageKey, expiresAt }))
}
