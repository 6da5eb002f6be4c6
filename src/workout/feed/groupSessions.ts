import type { WorkoutFeedSession } from '@/domain/workoutFeed'

/** How many sessions are rendered or removed together while the list scrolls. */
const BLOCK = 4

export interface SessionBlock {
  id: number
  sessions: WorkoutFeedSession[]
}

/** Counts blocks from the oldest session, so that a new one changes only the first block. */
function toBlocks(sessions: readonly WorkoutFeedSession[]): SessionBlock[] {
  const count = Math.ceil(sessions.length / BLOCK)
  return Array.from({ length: count }, (_, index) => {
    const id = count - 1 - index
    const end = sessions.length - id * BLOCK
    return { id, sessions: sessions.slice(Math.max(0, end - BLOCK), end) }
  })
}

/** Groups sessions by date and keeps their order. */
export function groupSessions(sessions: readonly WorkoutFeedSession[]) {
  const dates = new Set(sessions.map(({ recordedDate }) => recordedDate))
  return [...dates].map((date) => {
    const ofDate = sessions.filter(({ recordedDate }) => recordedDate === date)
    return { date, count: ofDate.length, blocks: toBlocks(ofDate) }
  })
}
