import { hashKey, partialMatchKey, type QueryClient, type QueryKey } from '@tanstack/vue-query'

import { isSame } from '@/core/isSame'
import { changeAnswer } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { persistQueryByKey } from '@/core/queryPersistence'
import type { AssignedProgram, TrainingDay } from '@/domain/program'
import {
  changeLaunchedProgram,
  replan,
  type LaunchedProgram,
  type WorkoutLaunch,
} from '@/domain/workoutLaunch'

const LAUNCH = queryKeys.workoutLaunch.data()
const PROGRAMS = queryKeys.programs.assignedDetail('').slice(0, -1)

/** Changes one client's plan in the cached `workout-launch` answer and stores that client only. */
export function changeLaunched(
  queryClient: QueryClient,
  programId: string,
  change: (program: LaunchedProgram) => LaunchedProgram,
): void {
  changeAnswer<WorkoutLaunch>(queryClient, LAUNCH, (launch) =>
    changeLaunchedProgram(launch, programId, change),
  )
  void persistQueryByKey(LAUNCH, queryClient)
}

const listExercises = (days: readonly TrainingDay[]) =>
  new Map(
    days.flatMap(({ exercises }) => exercises.map((entry) => [entry.id, entry.originalExerciseId])),
  )

/** Whether planned exercises were replaced. Then the cached results may name the wrong exercise. */
function hasOtherExercises(before: readonly TrainingDay[], now: readonly TrainingDay[]): boolean {
  const exercises = listExercises(now)
  return [...listExercises(before)].some(
    ([entryId, exerciseId]) => exercises.has(entryId) && exercises.get(entryId) !== exerciseId,
  )
}

/** Takes over the program's plan if it was requested after `workout-launch`. */
function followProgram(queryClient: QueryClient, queryKey: QueryKey): void {
  const launch = queryClient.getQueryState<WorkoutLaunch>(LAUNCH)
  const told = queryClient.getQueryState<AssignedProgram | null>(queryKey)
  if (!launch?.data || told?.data === undefined) return
  if (!launch.dataUpdatedAt || told.dataUpdatedAt <= launch.dataUpdatedAt) return

  const program = told.data
  const launched = launch.data.clients.find((card) => card.program.id === queryKey.at(-1))?.program
  const plan = program?.status === 'Active' ? program : undefined
  if (plan && launched) {
    const renewed = replan(plan)(launched)
    if (!isSame(renewed, launched)) changeLaunched(queryClient, launched.id, () => renewed)
  }
  const isTold =
    plan && launched
      ? !hasOtherExercises(launched.trainingDays, plan.trainingDays)
      : !plan && !launched
  const isAsked = launch.isInvalidated || launch.fetchStatus === 'fetching'
  if (!isTold && !isAsked) void queryClient.invalidateQueries({ queryKey: LAUNCH })
}

/**
 * Keeps `workout-launch` up to date with each loaded program, because it's too large to be loaded again for
 * each changed exercise. Returns a function that stops this.
 */
export function followPrograms(queryClient: QueryClient): () => void {
  const cache = queryClient.getQueryCache()
  return cache.subscribe((event) => {
    if (event.type !== 'updated' || !['success', 'setState'].includes(event.action.type)) return
    const { queryKey, queryHash } = event.query
    if (partialMatchKey(queryKey, PROGRAMS)) followProgram(queryClient, queryKey)
    if (queryHash !== hashKey(LAUNCH)) return
    for (const program of cache.findAll({ queryKey: PROGRAMS })) {
      followProgram(queryClient, program.queryKey)
    }
  })
}
