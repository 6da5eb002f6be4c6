import type { ProgramDayEntry } from '@/domain/program'

/** What stands together on the screen of a workout: one exercise, or the exercises of a superset. */
export interface WorkoutBlock<Entry extends { id: string } = ProgramDayEntry> {
  /** The superset. */
  groupId: string | null
  entries: Entry[]
}

/** The blocks in the order in which they were left; those that it doesn't name follow as prescribed. */
export function orderWorkoutBlocks<Entry extends { id: string }>(
  blocks: readonly WorkoutBlock<Entry>[],
  savedOrder?: readonly string[] | null,
): WorkoutBlock<Entry>[] {
  const prescribed = blocks.flatMap((block) =>
    block.groupId === null
      ? block.entries.map((entry) => ({ groupId: null, entries: [entry] }))
      : [block],
  )
  const places = new Map(savedOrder?.map((entryId, place) => [entryId, place]))
  const placeOf = ({ entries }: WorkoutBlock<Entry>): number =>
    Math.min(...entries.map(({ id }) => places.get(id) ?? Number.MAX_SAFE_INTEGER))
  return prescribed.sort((a, b) => placeOf(a) - placeOf(b))
}

const listEntryIds = (blocks: readonly WorkoutBlock<{ id: string }>[]): string[] =>
  blocks.flatMap(({ entries }) => entries.map(({ id }) => id))

/** A superset moves as a whole. */
export function moveWorkoutBlockToEnd(
  blocks: readonly WorkoutBlock<{ id: string }>[],
  entryId: string,
): { movedEntryIds: string[]; entryOrder: string[] } {
  const isMoved = ({ entries }: (typeof blocks)[number]) => entries.some(({ id }) => id === entryId)
  const moved = blocks.filter(isMoved)
  const others = blocks.filter((block) => !isMoved(block))
  return { movedEntryIds: listEntryIds(moved), entryOrder: listEntryIds([...others, ...moved]) }
}
