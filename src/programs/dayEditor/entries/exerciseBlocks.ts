import type { ProgramDayEntry } from '@/domain/program'
import { groupConsecutiveBy } from '@/ui/groupConsecutiveBy'

/** What is selected and moved as one: a superset, or an exercise on its own. */
export interface ExerciseBlock {
  key: string
  /** Null for an exercise on its own, also for the last one that is left of a superset. */
  groupId: string | null
  entries: ProgramDayEntry[]
}

/** Takes the exercises of a day in their order. */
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

/** What happens to a superset when one of its exercises leaves it. */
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
