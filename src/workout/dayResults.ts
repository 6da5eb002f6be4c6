import { useQueries, useQuery } from '@tanstack/vue-query'
import { computed, toValue, type MaybeRefOrGetter, type Ref } from 'vue'

import { getRetryDelay } from '@/core/connectivity'
import { isNetworkFailure } from '@/core/errors'
import type { ProgramPlan } from '@/domain/program'
import type { WorkoutResult } from '@/domain/workout'
import { useLaunchedCard } from '@/programs/launchQuery'

import { workoutsApi } from './api'
import { useActiveProgram } from './queries'
import { readBody } from './results/queuedWrite'
import { useResultWrites } from './results/resultWrites'
import type { ShownResult } from './results/shownResult'
import { findWritesOfDay, withQueued } from './results/withQueued'
import { clientScope, type WorkoutScope } from './scope'

export { isHeldUp, isUnsent, type QueueMark, type ShownResult } from './results/shownResult'

const MINUTE = 60_000

export type DayIds = [programId: string, dayId: string]

/** The service's results of a training day, and the time of that answer. */
interface Told {
  data: readonly WorkoutResult[] | undefined
  dataUpdatedAt: number
}

/**
 * The service's results of a training day, merged with writes of this device that were delivered after
 * that answer or still wait. So a late answer can't hide a newer result.
 */
export function useKnownResults({ name }: WorkoutScope) {
  const writes = useResultWrites()

  function listNews(ids: DayIds, askedAt: number) {
    const now = Date.now()
    // Times ahead of the clock are from before it was put back: only the latest writes can be news then.
    const since = askedAt > now ? now - MINUTE : askedAt
    return findWritesOfDay(writes.all, name, ...ids).filter(
      ({ deliveredAt }) => deliveredAt === undefined || (deliveredAt > since && deliveredAt <= now),
    )
  }

  return {
    /** Undefined when neither the service nor this device has any results yet. */
    complete(ids: DayIds, { data, dataUpdatedAt }: Told): readonly ShownResult[] | undefined {
      const news = listNews(ids, dataUpdatedAt)
      return data || news.length > 0 ? withQueued(data ?? [], news) : undefined
    },
    hasArrivedSince: (ids: DayIds, askedAt: number): boolean =>
      listNews(ids, askedAt).some(({ deliveredAt }) => deliveredAt !== undefined),
    isRecordedSince: (ids: DayIds, askedAt: number, result: WorkoutResult): boolean =>
      listNews(ids, askedAt)
        .map(readBody)
        .some(
          ({ exerciseEntryId, recordedDate }) =>
            exerciseEntryId === result.exerciseEntryId && recordedDate === result.recordedDate,
        ),
  }
}

export const toDayQuery = (scope: WorkoutScope, ids: DayIds) => ({
  queryKey: scope.keys.dayResults(...ids),
  queryFn: (): Promise<WorkoutResult[]> => workoutsApi(scope).getDayResults(...ids),
})

/** The results of a training day on all dates. */
export function useDayResults(
  scope: WorkoutScope,
  programId: MaybeRefOrGetter<string>,
  dayId: MaybeRefOrGetter<string>,
  enabled: MaybeRefOrGetter<boolean> = true,
) {
  const known = useKnownResults(scope)
  const getIds = (): DayIds => [toValue(programId), toValue(dayId)]
  const query = useQuery(() => {
    const ids = getIds()
    return {
      ...toDayQuery(scope, ids),
      enabled: toValue(enabled) && !ids.includes(''),
      // A delivered result is marked "В очереди" until the list has been read again, so read it soon.
      refetchInterval: ({ state }) =>
        (known.hasArrivedSince(ids, state.dataUpdatedAt) || isNetworkFailure(state.error)) &&
        getRetryDelay(state.errorUpdateCount),
    }
  })
  const launched = useLaunchedCard(programId)

  /** Trainers also get these results with the page "Запись тренировки": use whichever answer is newer. */
  const told = computed((): Told => {
    const own = { data: query.data.value, dataUpdatedAt: query.dataUpdatedAt.value }
    const dataUpdatedAt = launched.dataUpdatedAt.value
    const day = launched.data.value?.resultsByDay.find((day) => day.dayId === toValue(dayId))
    const askedAt = day?.readAt ?? dataUpdatedAt
    return day && askedAt > own.dataUpdatedAt ? { data: day.results, dataUpdatedAt: askedAt } : own
  })
  return { ...query, data: computed(() => known.complete(getIds(), told.value)) }
}

/** The days of a program in its order, each with its results. */
export function useProgramDays(
  scope: WorkoutScope,
  program: Readonly<Ref<Pick<ProgramPlan, 'id' | 'trainingDays'> | null | undefined>>,
  enabled: MaybeRefOrGetter<boolean> = true,
) {
  const known = useKnownResults(scope)
  const answers = useQueries({
    queries: computed(() => {
      const { id = '', trainingDays = [] } = program.value ?? {}
      return trainingDays.map((day) => ({
        ...toDayQuery(scope, [id, day.id]),
        enabled: toValue(enabled),
        staleTime: 5 * MINUTE,
      }))
    }),
    shallow: true,
  })
  return computed(() => {
    const { id = '', trainingDays = [] } = program.value ?? {}
    return trainingDays.map((day, index) => {
      const told = answers.value[index] ?? { data: undefined, dataUpdatedAt: 0 }
      return { day, dayId: day.id, results: known.complete([id, day.id], told) ?? [] }
    })
  })
}

/** The client's running program, and its days. */
export function useActiveProgramDays(enabled: MaybeRefOrGetter<boolean>, staleTime?: number) {
  const { program } = useActiveProgram(enabled, staleTime)
  return { program, days: useProgramDays(clientScope, program, enabled) }
}
