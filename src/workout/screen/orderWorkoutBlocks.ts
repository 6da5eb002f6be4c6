import type { ProgramDayEntry } from '@/domain/program'

/** A group of exercises on the workout screen: a superset or a single exercise. */
export interface WorkoutBlock<Entry extends { id: string } = ProgramDayEntry> {
  /** The id of the superset; null for a single exercise. */
  groupId: string | null
  entries: Entry[]
}

/** Sorts blocks by the saved order; those missing in it follow in the program's order. */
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

/** Moves an exercise with its whole superset to the end. */
export function moveWorkoutBlockToEnd(
  blocks: readonly WorkoutBlock<{ id: string }>[],
  entryId: string,
): { movedEntryIds: string[]; entryOrder: string[] } {
  const isMoved = ({ entries }: (typeof blocks)[number]) => entries.some(({ id }) => id === entryId)
  const moved = blocks.filter(isMoved)
  const others = blocks.filter((block) => !isMoved(block))
  return { movedEntryIds: listEntryIds(moved), entryOrder: listEntryIds([...others, ...moved]) }
}
