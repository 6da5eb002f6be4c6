import { isSame } from '@/core/isSame'
import type { ProgramDayEntry } from '@/domain/program'
import type { DeloadReason, SubstitutionSelection, WorkoutAttachmentKey } from '@/domain/workout'

import { isTyped, type EnteredSet } from './enteredSet'
import type { AdHocSubstitutionOperation } from './operations'

/** Sets by the id of the replacement for which they were entered; '' is the prescribed exercise. */
export type SetsByExercise = Readonly<Record<string, readonly EnteredSet[]>>

/** Entered values of one exercise that aren't recorded yet. */
export interface EnteredExercise {
  sets: EnteredSet[]
  videos: WorkoutAttachmentKey[]
  note: string
  substitution: SubstitutionSelection | null
}

/** Changes to a recorded result. */
export interface EnteredCorrection extends EnteredExercise {
  /** The `versionOf` the result that the form showed when it was opened. */
  version?: string
}

/** Everything that the draft stores for one exercise. */
export interface KeptExercise extends EnteredExercise {
  /** Sets entered before another exercise was chosen; they return together with theirs. */
  setAside: SetsByExercise
  /** A video was made that isn't uploaded yet. */
  hasWaitingVideo?: boolean
  /** Unsaved changes to the recorded result. */
  correction?: EnteredCorrection
  /** The former main exercise of the entry, if its sets were set aside because the plan lacks it now. */
  typedFor?: string
  /** A copy from the program, since the trainer may remove the exercise before it is recorded. */
  exercise?: ProgramDayEntry
}

/** Decisions about the whole workout. */
export interface WorkoutPlan {
  deloadReasonId: DeloadReason | null
  /** Entry ids in the order shown; empty: the program's order. */
  exerciseOrder: string[]
  deferredEntryIds: string[]
  /** Something was recorded, so the workout is under way even without other entered values. */
  hasBegun: boolean
}

type ByEntry<Content> = Partial<Record<string, Content>>

/** The draft as stored on the device. */
export interface StoredDraft extends WorkoutPlan {
  version: 4
  savedAt: string
  /** The `savedAt` of the draft when its owner closed the offer to continue it. */
  declinedAt?: string
  sets: ByEntry<EnteredSet[]>
  setsAside: ByEntry<SetsByExercise>
  attachments: ByEntry<WorkoutAttachmentKey[]>
  waitingVideos: ByEntry<true>
  typedFor: ByEntry<string>
  notes: ByEntry<string>
  substitutions: ByEntry<SubstitutionSelection>
  corrections: ByEntry<EnteredCorrection>
  adHocOperations: ByEntry<AdHocSubstitutionOperation>
  /** The exercises with entered values. */
  exercises: ByEntry<ProgramDayEntry>
}

export const NOTHING_ENTERED: Readonly<KeptExercise> = {
  sets: [],
  setAside: {},
  videos: [],
  note: '',
  substitution: null,
}

export const hasVideos = ({ videos, hasWaitingVideo }: KeptExercise): boolean =>
  videos.length > 0 || hasWaitingVideo === true

export const isEmpty = (entered: KeptExercise): boolean => {
  const { sets, setAside, note, substitution, correction } = entered
  const hasSets = sets.length > 0 || Object.keys(setAside).length > 0
  return !hasSets && !hasVideos(entered) && note === '' && substitution === null && !correction
}

const replacementIn = ({ substitution }: EnteredExercise): string =>
  substitution?.performedExercise.exerciseId ?? ''

/** Joins drafts with different replacements, so that sets never pass to another exercise. */
function mergeChoices(
  mine: KeptExercise,
  theirs: KeptExercise,
  before: KeptExercise,
): Pick<KeptExercise, 'sets' | 'setAside' | 'substitution'> {
  const isChosenHere = replacementIn(mine) !== replacementIn(before)
  if (!isChosenHere && isSame(mine.sets, before.sets)) return theirs
  const former = theirs.sets.length > 0 && { [replacementIn(theirs)]: theirs.sets }
  return { ...mine, setAside: { ...theirs.setAside, ...former, ...mine.setAside } }
}

/** Merges the drafts of two tabs field by field. Where both have changes, those of this tab win. */
export function mergeEntered(
  mine: KeptExercise,
  theirs: KeptExercise,
  before: KeptExercise = NOTHING_ENTERED,
): KeptExercise {
  const merged = { ...mine }
  function take<Name extends keyof KeptExercise>(name: Name): void {
    if (isSame(mine[name], before[name])) merged[name] = theirs[name]
  }
  for (const name of ['videos', 'hasWaitingVideo', 'note', 'correction'] as const) take(name)
  if (replacementIn(mine) !== replacementIn(theirs)) {
    const { sets, setAside, substitution } = mergeChoices(mine, theirs, before)
    return { ...merged, sets, setAside, substitution }
  }
  for (const name of ['sets', 'setAside', 'substitution'] as const) take(name)
  if (mine.sets.length !== theirs.sets.length) return merged
  const sets = mine.sets.map((set, index) => {
    const isUntouched = set.standsReady || isSame(set, before.sets[index])
    return (isUntouched && theirs.sets[index]) || set
  })
  return { ...merged, sets }
}

export const readPlan = (draft: WorkoutPlan): WorkoutPlan => ({
  deloadReasonId: draft.deloadReasonId,
  exerciseOrder: draft.exerciseOrder,
  deferredEntryIds: draft.deferredEntryIds,
  hasBegun: draft.hasBegun,
})

const MAPS = [
  'sets',
  'setsAside',
  'attachments',
  'waitingVideos',
  'notes',
  'substitutions',
  'corrections',
  'adHocOperations',
] as const

export const listEntryIds = (draft: StoredDraft): string[] => [
  ...new Set(MAPS.flatMap((map) => Object.keys(draft[map]))),
]

export const readEntered = (draft: StoredDraft, entryId: string): KeptExercise => ({
  sets: draft.sets[entryId] ?? [],
  setAside: draft.setsAside[entryId] ?? {},
  videos: draft.attachments[entryId] ?? [],
  hasWaitingVideo: draft.waitingVideos[entryId],
  note: draft.notes[entryId] ?? '',
  substitution: draft.substitutions[entryId] ?? null,
  correction: draft.corrections[entryId],
  typedFor: draft.typedFor[entryId],
  exercise: draft.exercises[entryId],
})

function put<Content>(map: ByEntry<Content>, entryId: string, content: Content | null) {
  const { [entryId]: _, ...others } = map
  return content === null ? others : { ...others, [entryId]: content }
}

const orNull = <List extends { length: number }>(list: List): List | null =>
  list.length > 0 ? list : null

export const writeEntered = (
  draft: StoredDraft,
  entryId: string,
  {
    sets,
    setAside,
    videos,
    hasWaitingVideo,
    note,
    substitution,
    correction,
    exercise,
    typedFor,
  }: KeptExercise,
): StoredDraft => ({
  ...draft,
  sets: put(draft.sets, entryId, orNull(sets)),
  setsAside: put(draft.setsAside, entryId, Object.keys(setAside).length > 0 ? setAside : null),
  attachments: put(draft.attachments, entryId, orNull(videos)),
  waitingVideos: put(draft.waitingVideos, entryId, hasWaitingVideo || null),
  notes: put(draft.notes, entryId, orNull(note)),
  substitutions: put(draft.substitutions, entryId, substitution),
  corrections: put(draft.corrections, entryId, correction ?? null),
  typedFor: put(draft.typedFor, entryId, typedFor ?? null),
  exercises: put(draft.exercises, entryId, exercise ?? null),
})

/** Joins two drafts of one workout. Where both have a value, the first draft's is used. */
export function joinDrafts(first: StoredDraft, other: StoredDraft): StoredDraft {
  const joined = listEntryIds(first).reduce((draft, entryId) => {
    const entered = mergeEntered(readEntered(first, entryId), readEntered(draft, entryId))
    return writeEntered(draft, entryId, entered)
  }, other)
  const { exerciseOrder, deferredEntryIds } = first
  return {
    ...joined,
    deloadReasonId: first.deloadReasonId ?? other.deloadReasonId,
    exerciseOrder: exerciseOrder.length > 0 ? exerciseOrder : other.exerciseOrder,
    deferredEntryIds: [...new Set([...deferredEntryIds, ...other.deferredEntryIds])],
  }
}

/** Whether sets, notes or videos wait to be recorded. */
export const hasWork = (draft: StoredDraft): boolean =>
  listEntryIds(draft)
    .map((entryId) => readEntered(draft, entryId))
    .some((entered) => {
      const sets = [entered.sets, ...Object.values(entered.setAside)].flat()
      return sets.some(isTyped) || entered.note !== '' || hasVideos(entered)
    })

/** Postponed, replaced or half corrected exercises need a decision by the athlete. */
export const needsDecision = (draft: StoredDraft): boolean =>
  draft.deferredEntryIds.length > 0 ||
  [draft.substitutions, draft.corrections, draft.adHocOperations].some(
    (map) => Object.keys(map).length > 0,
  )

/** Entered exercises can be recorded even after their training day was removed from the program. */
export const outlivesProgram = ({ exercises }: StoredDraft): boolean =>
  Object.keys(exercises).length > 0

/** Whether the draft has anything unrecorded. */
export const hasContent = (draft: StoredDraft): boolean =>
  listEntryIds(draft).length > 0 ||
  draft.deloadReasonId !== null ||
  draft.exerciseOrder.length > 0 ||
  draft.deferredEntryIds.length > 0
