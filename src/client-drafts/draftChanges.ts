/*
 * Builds changes of a client draft without storing or sending them: each function returns the next
 * draft along with the write that reports it. `changeDraft` can run such a function on the stored
 * copy, and `withChange` then adds the write to the unqueued ones. There the `dedupeKey` decides
 * which unsent writes are replaced, so the keys built here must agree with each other.
 */
import { pathTo } from '@/core/path'
import {
  ClientDraftStatus,
  type ClientDraft,
  type IntroEntry,
  type IntroProtocol,
} from '@/domain/client'

import type { DraftWrite } from './deviceCopies'
import { applyEntryChanges, type EntryChanges } from './entryChanges'
import { snapshotOf, withStatus, type PickedExercise } from './records'

/** The personal data that a trainer enters during the intro workout. */
export type DraftClientData = Pick<
  ClientDraft,
  'age' | 'height' | 'startWeight' | 'contraindications' | 'goalId' | 'levelId' | 'trainerNote'
>

/** The changed draft and the write that tells the service of the change. */
export interface DraftChange {
  draft: ClientDraft
  /**
   * `capturedAt` is left out because `withChange` sets it, which keeps the times of a draft's
   * writes ascending.
   */
  write: Omit<DraftWrite, 'capturedAt'>
}

/**
 * For example, `keyOf('add-entry', 'd1', 'e1')` gives "client-drafts:add-entry:d1:e1". An unsent
 * write with the same key is replaced by the later one, their bodies joined.
 */
const keyOf = (write: string, ...ids: string[]): string =>
  ['client-drafts', write, ...ids].join(':')

const withProtocol = (draft: ClientDraft, changes: Partial<IntroProtocol>): ClientDraft => ({
  ...draft,
  introProtocol: { ...draft.introProtocol, ...changes },
})

export function createDraft(draft: ClientDraft): DraftChange {
  const { id, firstName, lastName } = draft
  // The id is sent too, since later writes already address the draft by it.
  const body = { id, firstName, lastName }
  return { draft, write: { path: 'client-drafts', body, dedupeKey: keyOf('create', id) } }
}

/** Sends only changed fields: others may have newer values from another device. */
export function changeClientData(former: ClientDraft, data: Partial<DraftClientData>): DraftChange {
  const path = pathTo`client-drafts/${former.id}`
  // One key for the whole draft, not for each field: if age and then height are edited before
  // sending, one write remains, with a body made from both.
  const dedupeKey = keyOf('patch', former.id)
  return {
    draft: { ...former, ...data },
    write: { method: 'PATCH', path, body: data, dedupeKey },
  }
}

export function addExercise(
  former: ClientDraft,
  entryId: string,
  picked: PickedExercise,
): DraftChange {
  const { id, introProtocol } = former
  // The caller supplies the id, so the exercise can be changed or deleted before the service has
  // answered. `order` counts from 1: after two entries the new one gets 3.
  const entry: IntroEntry = {
    id: entryId,
    order: introProtocol.entries.length + 1,
    exercise: snapshotOf(picked),
    sets: [],
    note: null,
    createdOnUtc: new Date().toISOString(),
    modifiedOnUtc: null,
  }
  return {
    draft: withProtocol(former, { entries: [...introProtocol.entries, entry] }),
    write: {
      path: pathTo`client-drafts/${id}/intro/exercises`,
      body: { entryId, source: picked.source, exerciseId: picked.exercise.id },
      dedupeKey: keyOf('add-entry', id, entryId),
    },
  }
}

/** The changed draft and its write; undefined if the exercise was deleted, so that it isn't restored. */
export function changeExercise(
  former: ClientDraft,
  entryId: string,
  changes: EntryChanges,
): DraftChange | undefined {
  const { entries } = former.introProtocol
  const entry = entries.find(({ id }) => id === entryId)
  if (!entry) return undefined
  const modifiedOnUtc = new Date().toISOString()
  // Spread order matters: the changes override the entry's old fields, and the new time overrides
  // the old one. The write below carries only `changes`, not the whole entry.
  const changed = { ...entry, ...applyEntryChanges(entry, changes), modifiedOnUtc }
  return {
    draft: withProtocol(former, {
      entries: entries.map((other) => (other === entry ? changed : other)),
    }),
    write: {
      method: 'PATCH',
      path: pathTo`client-drafts/${former.id}/intro/exercises/${entryId}`,
      body: changes,
      dedupeKey: keyOf('update-entry', former.id, entryId),
    },
  }
}

export function deleteExercise(former: ClientDraft, entryId: string): DraftChange {
  const { id, introProtocol } = former
  const remaining = introProtocol.entries.filter((entry) => entry.id !== entryId)
  // Closes the gap in the numbering: deleting the second of 1, 2, 3 leaves 1 and 2. `addExercise`
  // relies on this when it derives the next number from the length.
  return {
    draft: withProtocol(former, {
      entries: remaining.map((entry, index) => ({ ...entry, order: index + 1 })),
    }),
    write: {
      method: 'DELETE',
      path: pathTo`client-drafts/${id}/intro/exercises/${entryId}`,
      body: {},
      dedupeKey: keyOf('delete-entry', id, entryId),
      // The service would refuse changes of a deleted exercise.
      makesPointless: [keyOf('add-entry', id, entryId), keyOf('update-entry', id, entryId)],
    },
  }
}

export function completeIntro(former: ClientDraft): DraftChange {
  const completedOnUtc = new Date().toISOString()
  // The draft and its protocol get the same completion time. It stays in the local copy, as the
  // write's body is empty.
  const completed = { ...former, ...withStatus(ClientDraftStatus.Completed), completedOnUtc }
  return {
    draft: withProtocol(completed, { completedOnUtc }),
    write: {
      path: pathTo`client-drafts/${former.id}/intro/complete`,
      body: {},
      dedupeKey: keyOf('complete', former.id),
    },
  }
}
