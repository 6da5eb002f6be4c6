import { useQuery, useQueryClient, type QueryClient } from '@tanstack/vue-query'
import { toValue, watch, type MaybeRefOrGetter } from 'vue'

import { apiClient, readJson } from '@/core/http'
import { queryKeys } from '@/core/queryKeys'
import type { AssignedProgram, ProgramDayEntry, TrainingDay } from '@/domain/program'
import type { WorkoutLaunch, WorkoutLaunchClient } from '@/domain/workoutLaunch'

type LaunchProgram = WorkoutLaunchClient['program']

const MINUTE = 60_000

export const workoutLaunchApi = {
  get: (): Promise<WorkoutLaunch> => readJson(apiClient.get('workout-launch')),
}

/** What the launch does not tell of a record stays as it was. */
const findById = <Item extends { id: string }>(items: readonly Item[] | undefined, id: string) =>
  items?.find((item) => item.id === id)

const mergeEntry = (entry: ProgramDayEntry, cached?: ProgramDayEntry): ProgramDayEntry => ({
  ...cached,
  ...entry,
  allowedSubstitutions: entry.allowedSubstitutions ?? cached?.allowedSubstitutions ?? [],
})

const mergeDay = <Day extends TrainingDay>(day: Day, cached?: TrainingDay): Day => ({
  ...cached,
  ...day,
  exercises: day.exercises.map((entry) => mergeEntry(entry, findById(cached?.exercises, entry.id))),
})

const mergeLaunchProgram = (
  program: LaunchProgram,
  cached?: AssignedProgram,
): LaunchProgram | AssignedProgram =>
  cached
    ? {
        ...cached,
        ...program,
        trainingDays: program.trainingDays.map((day) =>
          mergeDay(day, findById(cached.trainingDays, day.id)),
        ),
      }
    : program

/** Workout screens open with this at once, also without a network, and still ask for news. */
export function seedProgramCachesFromLaunch(
  queryClient: QueryClient,
  launch: WorkoutLaunch | undefined,
): void {
  const stale = { updatedAt: 0 }
  for (const { program, resultsByDay } of launch?.clients ?? []) {
    queryClient.setQueryData<LaunchProgram | AssignedProgram>(
      queryKeys.programs.assignedDetail(program.id),
      mergeLaunchProgram(
        program,
        queryClient.getQueryData<AssignedProgram>(queryKeys.programs.assignedDetail(program.id)),
      ),
      stale,
    )
    for (const { dayId, results } of resultsByDay) {
      queryClient.setQueryData(queryKeys.workouts.results(program.id, dayId), results, stale)
    }
  }
}

export function useWorkoutLaunch({ enabled = true }: { enabled?: MaybeRefOrGetter<boolean> } = {}) {
  const queryClient = useQueryClient()
  const query = useQuery({
    queryKey: queryKeys.workoutLaunch.data(),
    queryFn: workoutLaunchApi.get,
    staleTime: MINUTE,
    enabled: () => toValue(enabled),
  })
  watch(query.data, (launch) => seedProgramCachesFromLaunch(queryClient, launch), {
    immediate: true,
  })
  return query
}
