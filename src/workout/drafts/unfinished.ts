import type { CalendarDay, LocalDate } from '@/core/dates'

import { hasContent, hasWork, needsDecision, type StoredDraft } from './content'
import {
  listDrafts,
  readDraft,
  UNDATED,
  writeDraft,
  type DraftPlace,
  type KeptDraft,
} from './storage'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

export interface UnfinishedWorkout extends DraftPlace {
  /** The draft has exercises that need a decision by the client. */
  needsDecision: boolean
  /** The exercises with entered values, some of which the trainer may have removed since. */
  exerciseIds: string[]
}

/** Allows a saving time slightly in the future, since the device's clock may have been corrected. */
function isFresh({ savedAt }: StoredDraft, longest = DAY): boolean {
  const age = Date.now() - Date.parse(savedAt)
  return age >= -5 * MINUTE && age <= longest
}

/** Whether a draft's workout still goes on, also past midnight or after a change of the time zone. */
const isUnderWay = ({ place, draft }: KeptDraft, { today, evening }: CalendarDay): boolean =>
  (hasContent(draft) || draft.hasBegun) &&
  (place.date === today || place.date === evening || isFresh(draft, 3 * HOUR))

const pickLatest = (drafts: readonly KeptDraft[]): KeptDraft | undefined =>
  drafts.toSorted((a, b) => b.draft.savedAt.localeCompare(a.draft.savedAt))[0]

/**
 * The client's latest unfinished workout that wasn't declined. Null if there is none with anything to
 * record.
 */
export function findUnfinishedWorkout(
  scope: string,
  day: CalendarDay,
  isDeclined: (place: DraftPlace) => boolean = () => false,
): UnfinishedWorkout | null {
  const latest = pickLatest(
    listDrafts(scope).filter((kept) => {
      const { place, draft } = kept
      const isWanted =
        needsDecision(draft) || hasWork(draft) || (hasContent(draft) && isFresh(draft))
      const isOffered = draft.declinedAt !== draft.savedAt && !isDeclined(place)
      return place.mode === 'client' && isOffered && (isUnderWay(kept, day) || isWanted)
    }),
  )
  return latest
    ? {
        ...latest.place,
        needsDecision: needsDecision(latest.draft),
        exerciseIds: Object.keys(latest.draft.exercises),
      }
    : null
}

/** Offers a workout no more, until something is entered in it again. False if it is of the last 24 hours. */
export function declineForGood(key: string): boolean {
  const draft = readDraft(key)
  if (!draft || isFresh(draft)) return false
  return writeDraft(key, { ...draft, declinedAt: draft.savedAt }, draft.savedAt)
}

/** The date of a training day's workout that is under way. */
export const findBegunDate = (
  drafts: readonly KeptDraft[],
  { mode, dayId }: Pick<DraftPlace, 'mode' | 'dayId'>,
  day: CalendarDay,
): LocalDate | undefined =>
  pickLatest(
    drafts.filter((kept) => {
      const { place } = kept
      const isOfDay = place.mode === mode && place.dayId === dayId && place.date !== UNDATED
      return isOfDay && isUnderWay(kept, day)
    }),
  )?.place.date
