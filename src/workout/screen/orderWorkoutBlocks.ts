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
