import { get, getMany, keys } from '@/core/keyValues'
import type { OutboxOp } from '@/core/outbox'
import { TabsSignal } from '@/core/tabsSignal'
import { updateValue } from '@/core/updateValue'
import type { ClientDraft } from '@/domain/client'

import { copyKeyOf } from './copyKeys'

export interface DraftWrite extends Pick<OutboxOp, 'path' | 'body' | 'dedupeKey' | 'capturedAt'> {
  method?: OutboxOp['method']
  /** The `dedupeKey`s of unsent writes that this one replaces. */
  makesPointless?: readonly string[]
}

/** The device's copy of a draft. */
export interface DraftCopy {
  draft: ClientDraft
  /** The time of the last known change. Answers to requests made before it are outdated. */
  changedAt: number
  /** Writes not in the outbox yet. If the tab is closed first, the next tab opened puts them there. */
  unqueued: readonly DraftWrite[]
  /** Increased by every change. */
  revision: number
}

interface CopyChange {
  scope: string
  draftId: string
  copy: DraftCopy | undefined
}

export const copyChange = new TabsSignal<CopyChange>('palvano-client-drafts')

/** Reads and writes in one transaction across tabs. `change` returns undefined to remove the copy. */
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

/** All copies whose keys have this prefix. Removed copies are still listed, as undefined. */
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
