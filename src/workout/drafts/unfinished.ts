import { hasContent, needsDecision, outlivesProgram, type StoredDraft } from './content'
import { listDrafts, type DraftPlace } from './storage'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

export interface UnfinishedWorkout extends DraftPlace {
  /** There is something of which only the client can say what becomes of it. */
  needsDecision: boolean
  outlivesProgram: boolean
}

/** A clock may have been a little ahead when the draft was saved. */
function isFresh({ savedAt }: StoredDraft, longest = DAY): boolean {
  const age = Date.now() - Date.parse(savedAt)
  return age >= -5 * MINUTE && age <= longest
}

/** The client's workout that was left last, if it is worth going on with. */
export function findUnfinishedWorkout(scope: string, today: string): UnfinishedWorkout | null {
  const [latest] = listDrafts(scope)
    .filter(({ place, draft }) => {
      const isCurrent = place.date === today || needsDecision(draft) || isFresh(draft)
      return place.mode === 'client' && hasContent(draft) && isCurrent
    })
    .sort((a, b) => b.draft.savedAt.localeCompare(a.draft.savedAt))
  return latest
    ? {
        ...latest.place,
        needsDecision: needsDecision(latest.draft),
        outlivesProgram: outlivesProgram(latest.draft),
      }
    : null
}

/** The training days of clients of which a trainer has entered something today. */
export const findEnteredDays = (scope: string, today: string): ReadonlySet<string> =>
  new Set(
    listDrafts(scope)
      .filter(({ place, draft }) => {
        const isOfToday = place.date >= today // clients further east are a day ahead
        return place.mode === 'trainer' && isOfToday && hasContent(draft)
      })
      .map(({ place }) => place.dayId),
  )

/** When a trainer's own workout was begun that midnight has overtaken. */
export const findOvertakenDate = (scope: string, dayId: string, today: string) =>
  listDrafts(scope).find(
    ({ place, draft }) =>
      place.mode === 'self' &&
      place.dayId === dayId &&
      place.date < today &&
      hasContent(draft) &&
      isFresh(draft, 3 * HOUR),
  )?.place.date
