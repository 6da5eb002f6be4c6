import { hashKey } from '@tanstack/vue-query'

import { isRecord } from '@/core/isRecord'
import type { IntroEntry, IntroSet } from '@/domain/client'

export type IntroEntryContent = Pick<IntroEntry, 'sets' | 'note'>

/**
 * What one device has changed in an exercise. Sets are recognised by their ids: another device may have
 * added, changed or deleted others.
 */
export interface EntryChanges {
  /** Added and changed sets. */
  sets?: IntroSet[]
  deletedSetIds?: string[]
  note?: string | null
}

const findSet = (sets: readonly IntroSet[], id: string): IntroSet | undefined =>
  sets.find((set) => set.id === id)

/** Leaves out the number, which changes with the sets before it. */
const hashFigures = (set?: IntroSet): string => hashKey([{ ...set, setNumber: undefined }])
const hasSameFigures = (one?: IntroSet, other?: IntroSet): boolean =>
  hashFigures(one) === hashFigures(other)

const isIntroSet = (value: unknown): value is IntroSet =>
  isRecord(value) && typeof value.id === 'string'

/** Reads a queued write. Earlier versions of the application queued all sets of an exercise. */
export function readEntryChanges(body: unknown): EntryChanges {
  const { sets, deletedSetIds, note } = isRecord(body) ? body : {}
  return {
    ...(Array.isArray(sets) && { sets: sets.filter(isIntroSet) }),
    ...(Array.isArray(deletedSetIds) && { deletedSetIds: deletedSetIds.map(String) }),
    ...((typeof note === 'string' || note === null) && { note }),
  }
}

/** Undefined if nothing has changed. */
export function findSetChanges(
  former: readonly IntroSet[],
  current: readonly IntroSet[],
): EntryChanges | undefined {
  const sets = current.filter((set) => !hasSameFigures(findSet(former, set.id), set))
  const deletedSetIds = former.flatMap(({ id }) => (findSet(current, id) ? [] : id))
  return sets.length + deletedSetIds.length > 0 ? { sets, deletedSetIds } : undefined
}

function changeSets(stored: readonly IntroSet[], changes: EntryChanges): IntroSet[] {
  const { sets = [], deletedSetIds = [] } = changes
  const left = stored.filter(({ id }) => !deletedSetIds.includes(id))
  const added = sets.filter(({ id }) => !findSet(left, id))
  return [...left.map((set) => findSet(sets, set.id) ?? set), ...added].map((set, index) => ({
    ...set,
    setNumber: index + 1,
  }))
}

/** Lays one device's changes over the stored content. */
export const applyEntryChanges = (
  { sets, note }: IntroEntryContent,
  changes: EntryChanges,
): IntroEntryContent => ({
  sets: changeSets(sets, changes),
  note: changes.note === undefined ? note : changes.note,
})

/** Joins changes that haven't been sent with newer ones. */
export function joinEntryChanges(earlier: EntryChanges, newer: EntryChanges): EntryChanges {
  const joined = { ...earlier, ...newer }
  if (!earlier.sets || !newer.sets) return joined
  const sets = changeSets(earlier.sets, newer)
  const deleted = [...(earlier.deletedSetIds ?? []), ...(newer.deletedSetIds ?? [])]
  return { ...joined, sets, deletedSetIds: deleted.filter((id) => !findSet(sets, id)) }
}

/** Whether another device, which hadn't seen the changes yet, has stored its own content over them. */
export function isOverwritten(
  changes: EntryChanges,
  before: IntroEntryContent,
  after: IntroEntryContent,
): boolean {
  const { sets = [], deletedSetIds = [], note = before.note } = changes
  return (
    deletedSetIds.some((id) => findSet(after.sets, id)) ||
    (note !== before.note && after.note === before.note) ||
    sets.some((set) => {
      const former = findSet(before.sets, set.id)
      return !hasSameFigures(former, set) && hasSameFigures(former, findSet(after.sets, set.id))
    })
  )
}
