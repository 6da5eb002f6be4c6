import { useQuery, useQueryClient, type QueryClient, type QueryKey } from '@tanstack/vue-query'
import { computed, toValue, watch, type MaybeRefOrGetter } from 'vue'

import { apiClient, readJson } from '@/core/http'
import { queryKeys } from '@/core/queryKeys'
import type { AssignedProgram, ProgramDayEntry, TrainingDay } from '@/domain/program'
import type { LaunchedProgram, WorkoutLaunch } from '@/domain/workoutLaunch'

import { foreseeLaunch } from './foreseenWrites'

const MINUTE = 60_000
const launchKey = queryKeys.workoutLaunch.data()

export const workoutLaunchApi = {
  get: (signal?: AbortSignal): Promise<WorkoutLaunch> =>
    readJson(apiClient.get('workout-launch', { signal })),
}

/** An answer that comes late, or from the device, says no more than was true when it was asked for. */
interface DatedLaunch extends WorkoutLaunch {
  askedAt?: number
}

async function askForLaunch(signal: AbortSignal): Promise<DatedLaunch> {
  const askedAt = Date.now()
  return { ...(await workoutLaunchApi.get(signal)), askedAt }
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

const mergeProgram = (
  program: LaunchedProgram,
  cached?: AssignedProgram | LaunchedProgram,
): AssignedProgram | LaunchedProgram => ({
  ...cached,
  ...program,
  trainingDays: program.trainingDays.map((day) =>
    mergeDay(day, findById<TrainingDay>(cached?.trainingDays, day.id)),
  ),
})

/** Workout screens open with this at once, also without a network, and still ask for news. */
export function seedProgramCachesFromLaunch(queryClient: QueryClient): void {
  const { clients = [], askedAt = 0 } = queryClient.getQueryData<DatedLaunch>(launchKey) ?? {}

  function layReady<Answer>(queryKey: QueryKey, merge: (known?: Answer) => Answer): void {
    const query = queryClient.getQueryCache().find<Answer>({ queryKey })
    const { data, dataUpdatedAt = 0 } = query?.state ?? {}
    if (dataUpdatedAt > askedAt) return // it knows better
    // What was answered before grows no younger by this, and what never was counts as old.
    if (query && data && dataUpdatedAt > 0) query.setState({ data: merge(data) })
    else queryClient.setQueryData(queryKey, merge(data), { updatedAt: 0 })
  }

  for (const { program, resultsByDay } of clients) {
    layReady<AssignedProgram | LaunchedProgram>(
      queryKeys.programs.assignedDetail(program.id),
      (known) => mergeProgram(program, known),
    )
    for (const { dayId, results } of resultsByDay) {
      layReady(queryKeys.workouts.results(program.id, dayId), () => results)
    }
  }
}

export function useWorkoutLaunch({ enabled = true }: { enabled?: MaybeRefOrGetter<boolean> } = {}) {
  const queryClient = useQueryClient()
  const query = useQuery({
    queryKey: launchKey,
    queryFn: ({ signal }) => askForLaunch(signal),
    staleTime: MINUTE,
    enabled: () => toValue(enabled),
  })
  watch(query.data, () => seedProgramCachesFromLaunch(queryClient), { immediate: true })
  return { ...query, data: computed(() => query.data.value && foreseeLaunch(query.data.value)) }
}
