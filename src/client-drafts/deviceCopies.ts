import { get, getMany, keys } from '@/core/keyValues'
import type { OutboxOp } from '@/core/outbox'
import { TabsSignal } from '@/core/tabsSignal'
import { updateValue } from '@/core/updateValue'
import type { ClientDraft } from '@/domain/client'

export interface DraftWrite extends Pick<OutboxOp, 'path' | 'body' | 'dedupeKey' | 'capturedAt'> {
  method?: OutboxOp['method']
  /** The keys of writes that must not arrive any more. */
  makesPointless?: readonly string[]
}

/** What this device has of a draft. */
export interface DraftCopy {
  draft: ClientDraft
  /**
   * When something last happened to the draft, as far as it is known here: whatever the service was
   * asked before that tells less.
   */
  changedAt: number
  /** What the outbox does not have yet: a tab that ends leaves it for the next one. */
  unqueued: readonly DraftWrite[]
  /** Grows with every change. */
  revision: number
}

export const COPIES_PREFIX = 'palvano-client-drafts:v2:'

/** Each has a place of its own: with one for all, every letter typed would write all of them. */
export const copyKeyOf = (scope: string, draftId: string): string =>
  `${COPIES_PREFIX}${encodeURIComponent(scope)}:${draftId}`

interface CopyChange {
  scope: string
  draftId: string
  copy: DraftCopy | undefined
}

export const copyChange = new TabsSignal<CopyChange>('palvano-client-drafts')

/** Reads and writes in one transaction, also between tabs. Undefined: the device has none any more. */
export async function changeCopy(
  scope: string,
  draftId: string,
  change: (copy: DraftCopy | undefined) => Omit<DraftCopy, 'revision'> | undefined,
): Promise<DraftCopy | undefined> {
  let copy: DraftCopy | undefined
  let isChanged = false
  await updateValue<DraftCopy | undefined>(copyKeyOf(scope, draftId), (former) => {
    const next = change(former)
    isChanged = next !== former
    copy = next && { ...next, revision: (former?.revision ?? 0) + (isChanged ? 1 : 0) }
    return copy
  })
  if (isChanged) copyChange.send({ scope, draftId, copy })
  return copy
}

export const readCopy = (scope: string, draftId: string): Promise<DraftCopy | undefined> =>
  get<DraftCopy>(copyKeyOf(scope, draftId))

/** Undefined where there was one before. */
export async function readUnder(
  prefix: string,
): Promise<[key: string, copy: DraftCopy | undefined][]> {
  const stored = (await keys()).filter((key) => key.startsWith(prefix))
  const copies = await getMany<DraftCopy>(stored)
  return stored.map((key, index) => [key, copies[index]])
}

export async function readCopies(scope: string): Promise<DraftCopy[]> {
  const stored = await readUnder(copyKeyOf(scope, ''))
  return stored.flatMap(([, copy]) => copy ?? [])
}
