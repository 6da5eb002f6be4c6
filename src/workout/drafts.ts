import { deviceValues } from '@/core/webStorage'

/** What a person has entered of a workout and not recorded yet, by its key in the local storage. */
const DRAFT_PREFIX = 'palvano:workout-draft:v4:'
export const DRAFT_CHANGED_EVENT = 'workout-draft-changed'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

export interface UnfinishedWorkout {
  programId: string
  dayId: string
  date: string
  savedAt: string
  /** Postponed or replaced exercises: only the client can say what becomes of them. */
  needsDecision: boolean
}

type Entries = Record<string, unknown> | readonly unknown[] | null | undefined

interface Draft {
  savedAt: string
  deloadReasonId?: number | null
  sets?: Entries
  attachments?: Entries
  notes?: Entries
  exerciseOrder?: Entries
  substitutions?: Entries
  deferredEntryIds?: Entries
  adHocOperations?: Entries
}

export const draftKeyPrefix = (scope: string): string =>
  `${DRAFT_PREFIX}${encodeURIComponent(scope)}:`

const isFilled = (entries: Entries): boolean => Object.keys(entries ?? {}).length > 0

function readDraft(key: string): Draft | null {
  try {
    const draft = JSON.parse(deviceValues.read(key) ?? '')
    return draft?.version === 4 && typeof draft.savedAt === 'string' ? draft : null
  } catch {
    return null
  }
}

/** A clock may have been a little ahead when the draft was saved. */
function isFresh({ savedAt }: Draft): boolean {
  const age = Date.now() - Date.parse(savedAt)
  return age >= -5 * MINUTE && age <= DAY
}

function readUnfinished(prefix: string, key: string, today: string): UnfinishedWorkout | null {
  const [mode, programId, dayId, date, ...others] = key.slice(prefix.length).split(':')
  if (mode !== 'client' || !programId || !dayId || !date || others.length > 0) return null
  const draft = readDraft(key)
  if (!draft) return null
  const needsDecision = [draft.substitutions, draft.deferredEntryIds, draft.adHocOperations].some(
    isFilled,
  )
  const entered = [draft.sets, draft.attachments, draft.notes, draft.exerciseOrder]
  const hasContent =
    needsDecision || typeof draft.deloadReasonId === 'number' || entered.some(isFilled)
  const isCurrent = date === today || needsDecision || isFresh(draft)
  if (!hasContent || !isCurrent) return null
  return { programId, dayId, date, savedAt: draft.savedAt, needsDecision }
}

/** The client's workout that was left last, if it is worth going on with. */
export function findUnfinishedWorkout(scope: string, today: string): UnfinishedWorkout | null {
  const prefix = draftKeyPrefix(scope)
  return deviceValues
    .listKeys()
    .filter((key) => key.startsWith(prefix))
    .flatMap((key) => readUnfinished(prefix, key, today) ?? [])
    .reduce<UnfinishedWorkout | null>(
      (newest, each) => (newest && newest.savedAt >= each.savedAt ? newest : each),
      null,
    )
}

export function deleteClientDraft(
  scope: string,
  { programId, dayId, date }: Pick<UnfinishedWorkout, 'programId' | 'dayId' | 'date'>,
): void {
  deviceValues.remove(`${draftKeyPrefix(scope)}client:${programId}:${dayId}:${date}`)
  window.dispatchEvent(new Event(DRAFT_CHANGED_EVENT))
}
