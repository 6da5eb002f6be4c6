/*
 * Picks the client's current program from the list, loads its details by id and offers both as one
 * joined query with a completion percentage.
 */
import { computed, nextTick, type MaybeRefOrGetter } from 'vue'

import { joinQueries } from '@/core/joinQueries'
import { findCurrentProgram } from '@/domain/program'
import { completionPercentage, countPlannedSessions } from '@/domain/schedule'
import { useAssignedProgram, useClientPrograms } from '@/programs/queries'

export function useCurrentProgram(clientId: MaybeRefOrGetter<string>) {
  const list = useClientPrograms(clientId)
  const program = computed(() => findCurrentProgram(list.data.value ?? []))
  const details = useAssignedProgram(() => program.value?.id)
  // Strictly null: until a first answer arrives the data is undefined, which must not count as
  // gone.
  const isGone = computed(() => details.data.value === null)

  const percentage = computed(() => {
    const plan = details.data.value
    // Without a plan, the list's own figure stands in, or 0 if it has none.
    if (!plan) return program.value?.completionRatePercentage ?? 0
    return completionPercentage(plan.completionRate.completedDays, countPlannedSessions(plan))
  })

  /**
   * Reloads the list, and the details only for the same program: those of another one load by themselves.
   */
  async function findAgain(): Promise<void> {
    const goneId = program.value?.id
    const { isSuccess } = await list.refetch()
    // Lets the new list reach the details query before the ids are compared. If `a` was replaced
    // by `b`, the refetch below is skipped.
    await nextTick()
    if (isSuccess && program.value?.id === goneId) await details.refetch()
  }

  return {
    query: joinQueries(list.data, [list], [details]),
    program,
    percentage,
    isGone,
    findAgain,
  }
}
