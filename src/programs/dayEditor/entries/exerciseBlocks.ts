import type { ProgramDayEntry } from '@/domain/program'
import { groupConsecutiveBy } from '@/ui/groupConsecutiveBy'

/** A superset or a single exercise, which is selected and moved as a whole. */
export interface ExerciseBlock {
  key: string
  /** Null for single exercises, including the last remaining one of a superset. */
  groupId: string | null
  entries: ProgramDayEntry[]
}

/** `entries` must be in the order of the day. */
export function buildExerciseBlocks(entries: readonly ProgramDayEntry[]): ExerciseBlock[] {
  const runs = groupConsecutiveBy(entries, ({ exerciseGroupId }) => exerciseGroupId)
  return runs.flatMap<ExerciseBlock>(({ groupId, entries: run }) =>
    groupId !== null && run.length > 1
      ? { key: `superset:${groupId}:${run[0]?.id}`, groupId, entries: run }
      : run.map((entry) => ({ key: entry.id, groupId: null, entries: [entry] })),
  )
}

export const listEntryIds = (blocks: readonly ExerciseBlock[]): string[] =>
  blocks.flatMap(({ entries }) => entries.map(({ id }) => id))

/** The text of the question before an exercise leaves its superset. */
export function supersetRemovalMessage(
  entries: readonly ProgramDayEntry[],
  leaving: ProgramDayEntry,
): string {
  const members = entries.filter(
    ({ exerciseGroupId }) => exerciseGroupId === leaving.exerciseGroupId,
  )
  return members.length > 2
    ? 'Упражнение убрано из суперсета'
    : 'Суперсет разбит: в нём осталось одно упражнение'
}
