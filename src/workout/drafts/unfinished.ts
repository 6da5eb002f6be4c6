import type { CalendarDay, LocalDate } from '@/core/dates'

import { hasContent, needsDecision, outlivesProgram, type StoredDraft } from './content'
import { listDrafts, UNDATED, type DraftPlace, type KeptDraft } from './storage'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

export interface UnfinishedWorkout extends DraftPlace {
  /** The draft has exercises that need a decision by the client. */
  needsDecision: boolean
  outlivesProgram: boolean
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

/** The client's latest unfinished workout, null if it is too old or empty. */
export function findUnfinishedWorkout(scope: string, day: CalendarDay): UnfinishedWorkout | null {
  const latest = pickLatest(
    listDrafts(scope).filter((kept) => {
      const { place, draft } = kept
      const isWanted = needsDecision(draft) || (hasContent(draft) && isFresh(draft))
      return place.mode === 'client' && (isUnderWay(kept, day) || isWanted)
    }),
  )
  return latest
    ? {
        ...latest.place,
        needsDecision: needsDecision(latest.draft),
        outlivesProgram: outlivesProgram(latest.draft),
      }
    : null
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
