import type { WorkoutFeedSession } from '@/domain/workoutFeed'

/** How many sessions come and go together while the list is scrolled. */
const BLOCK = 4

export interface SessionBlock {
  id: number
  sessions: WorkoutFeedSession[]
}

/**
 * Counted from the oldest, so that a session that has just been recorded joins the first block and
 * leaves the others as they are.
 */
function toBlocks(sessions: readonly WorkoutFeedSession[]): SessionBlock[] {
  const count = Math.ceil(sessions.length / BLOCK)
  return Array.from({ length: count }, (_, index) => {
    const id = count - 1 - index
    const end = sessions.length - id * BLOCK
    return { id, sessions: sessions.slice(Math.max(0, end - BLOCK), end) }
  })
}

/** By date, in the order of the list. */
export function groupSessions(sessions: readonly WorkoutFeedSession[]) {
  const dates = new Set(sessions.map(({ recordedDate }) => recordedDate))
  return [...dates].map((date) => {
    const ofDate = sessions.filter(({ recordedDate }) => recordedDate === date)
    return { date, count: ofDate.length, blocks: toBlocks(ofDate) }
  })
}
