import { isAbandoned, listDraftKeys, toDraftPrefix } from '@/core/drafts'
import { parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

import { tellChange } from './changes'
import { hasContent, joinDrafts, type StoredDraft } from './content'
import {
  listDraftKeysOfOperations,
  readOperations,
  retireOperations,
  sweepRetired,
} from './operations'

const PREFIX = 'palvano:workout-draft:v4:'
/** Key prefix of the previous version. The content is compatible; such a draft is moved when saved. */
const FORMER_PREFIX = 'palvano:workout-draft:v3:'

export interface DraftPlace {
  mode: 'client' | 'trainer' | 'self'
  programId: string
  dayId: string
  date: string
}

/** Used in place of a date until the athlete's time zone, and so their date, is known. */
export const UNDATED = 'undated'

const toFormerKey = (key: string): string => key.replace(PREFIX, FORMER_PREFIX)

export const toDraftKey = (scope: string, { mode, programId, dayId, date }: DraftPlace): string =>
  toDraftPrefix(PREFIX, scope) + [mode, programId, dayId, date].join(':')

export const emptyDraft = (): StoredDraft => ({
  version: 4,
  savedAt: '',
  sets: {},
  setsAside: {},
  attachments: {},
  waitingVideos: {},
  typedFor: {},
  notes: {},
  substitutions: {},
  corrections: {},
  adHocOperations: {},
  exercises: {},
  deloadReasonId: null,
  exerciseOrder: [],
  deferredEntryIds: [],
  hasBegun: false,
})

/** Fills fields missing in drafts of older versions with empty values. */
function parseDraft(text: string | null): StoredDraft | null {
  const draft = parseRecord(text)
  const isKnown = draft?.version === 4 || draft?.version === 3
  if (!isKnown || typeof draft.savedAt !== 'string') return null
  const given = Object.entries(draft).filter(([, value]) => value !== null)
  return { ...emptyDraft(), ...Object.fromEntries(given), version: 4 }
}

/** Reads a draft with its operations, which are stored under keys of their own and may exist without it. */
export function readDraft(key: string): StoredDraft | null {
  const adHocOperations = readOperations(key)
  const [savedAt] = Object.values(adHocOperations).map((operation) => operation?.submittedAt)
  const draft =
    parseDraft(deviceValues.read(key)) ??
    parseDraft(deviceValues.read(toFormerKey(key))) ??
    (savedAt ? { ...emptyDraft(), savedAt } : null)
  return draft && { ...draft, adHocOperations }
}

export function removeDraft(key: string): void {
  retireOperations(key)
  deviceValues.remove(key)
  deviceValues.remove(toFormerKey(key))
  tellChange()
}

/** False when the storage is full. */
export function writeDraft(
  key: string,
  draft: StoredDraft,
  savedAt = new Date().toISOString(),
): boolean {
  const isWritten = deviceValues.write(key, JSON.stringify({ ...draft, savedAt }))
  if (!isWritten) return false
  deviceValues.remove(toFormerKey(key))
  tellChange()
  return true
}

/** Moves a draft written before the date was known into the draft of that date. */
export function joinUndated(key: string): void {
  const undatedKey = key.replace(/[^:]+$/, UNDATED)
  const undated = key === undatedKey ? null : readDraft(undatedKey)
  if (!undated) return
  const isKept =
    !hasContent(undated) || writeDraft(key, joinDrafts(undated, readDraft(key) ?? emptyDraft()))
  if (isKept) removeDraft(undatedKey)
}

const isMode = (mode: string | undefined): mode is DraftPlace['mode'] =>
  mode === 'client' || mode === 'trainer' || mode === 'self'

function readPlace(key: string): DraftPlace | null {
  const [mode, programId, dayId, date, ...others] = key.split(':').slice(4)
  const isWhole = isMode(mode) && programId && dayId && date && others.length === 0
  return isWhole ? { mode, programId, dayId, date } : null
}

/** Identifies one exercise of a draft among all drafts on the device. */
export const toExercisePlace = (key: string, entryId: string): string => `${key}:${entryId}`

export function readExercisePlace(exercisePlace: string) {
  const end = exercisePlace.lastIndexOf(':')
  const place = readPlace(exercisePlace.slice(0, end))
  return place && { ...place, entryId: exercisePlace.slice(end + 1) }
}

/** The keys of a person's drafts. Those stored by the previous version are listed under their new keys. */
const listKeys = (scope: string): string[] => {
  const former = listDraftKeys(FORMER_PREFIX, scope)
  return [
    ...new Set([
      ...listDraftKeys(PREFIX, scope),
      ...former.map((key) => key.replace(FORMER_PREFIX, PREFIX)),
      ...listDraftKeysOfOperations(encodeURIComponent(scope)),
    ]),
  ]
}

export interface KeptDraft {
  place: DraftPlace
  draft: StoredDraft
}

export const listDrafts = (scope: string): KeptDraft[] =>
  listKeys(scope).flatMap((key) => {
    const place = readPlace(key)
    const draft = readDraft(key)
    return place && draft ? { place, draft } : []
  })

/** Also true for keys of a draft's operations. */
export const isDraftKey = (scope: string, key: string | null): boolean =>
  key?.startsWith('palvano:workout-draft:') === true &&
  key.includes(`:${encodeURIComponent(scope)}:`)

export function sweepDrafts(scope: string): void {
  for (const key of listKeys(scope)) if (isAbandoned(readDraft(key)?.savedAt)) removeDraft(key)
  sweepRetired(encodeURIComponent(scope), isAbandoned)
}
