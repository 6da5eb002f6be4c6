/*
 * Wraps the reads of programs, days and feedback in Vue Query hooks that pair a cache key with the
 * call that fills it. Parameters are refs or getters, mostly unwrapped inside the options
 * function, so a changed id moves the hook to another key. In the program and day hooks an empty
 * string means that an id isn't known yet, and it holds the request back. `useActiveProgram`
 * builds on this: the list of programs yields the active id, which then releases the detail and
 * the status of the days.
 */
import { keepPreviousData, useInfiniteQuery, useQuery } from '@tanstack/vue-query'
import { computed, toValue, type MaybeRefOrGetter } from 'vue'

import { joinQueries } from '@/core/joinQueries'
import { useQueryById, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ExerciseSearchParams } from '@/exercises/search'

import { clientWorkoutsApi, myProgramsApi, workoutsApi, type EntryPlace } from './api'
import type { WorkoutScope } from './scope'

const MINUTE = 60_000
const { my } = queryKeys

export const useMyPrograms = (enabled: MaybeRefOrGetter<boolean> = true) =>
  useQuery({
    queryKey: my.program(),
    queryFn: myProgramsApi.getPrograms,
    staleTime: 5 * MINUTE,
    // The options are a plain object here, so only a getter keeps this reactive; a bare
    // `toValue(enabled)` would be read once, during setup.
    enabled: () => toValue(enabled),
  })

export const useMyProgramDetail = (
  programId: MaybeRefOrGetter<string>,
  enabled: MaybeRefOrGetter<boolean> = true,
  staleTime = 0, // the trainer may have changed it a moment ago
) =>
  useQuery(() => {
    const id = toValue(programId)
    // Key, request and `enabled` share the one `id` read above, so an answer can't be stored under
    // the key of another program.
    return {
      queryKey: my.programDetail(id),
      queryFn: () => myProgramsApi.getProgram(id),
      enabled: toValue(enabled) && id !== '',
      staleTime,
    }
  })

export const useProgramDaysStatus = (
  programId: MaybeRefOrGetter<string>,
  enabled: MaybeRefOrGetter<boolean> = true,
) =>
  useQuery(() => {
    const id = toValue(programId)
    return {
      queryKey: my.programDaysStatus(id),
      queryFn: () => myProgramsApi.getDaysStatus(id),
      enabled: toValue(enabled) && id !== '',
      staleTime: MINUTE,
    }
  })

/** The client's active program, null without one. Also prefetches when its days were last trained. */
export function useActiveProgram(enabled: MaybeRefOrGetter<boolean> = true, staleTime?: number) {
  const programs = useMyPrograms(enabled)
  // Empty both while the list loads and when no program is active, which keeps the two queries
  // below disabled. With several active programs the first in the list wins.
  const id = computed(
    () => programs.data.value?.find(({ status }) => status === 'Active')?.id ?? '',
  )
  // An omitted `staleTime` arrives as undefined, so the default of 0 in `useMyProgramDetail`
  // applies.
  const detail = useMyProgramDetail(id, enabled, staleTime)
  const daysStatus = useProgramDaysStatus(id, enabled)
  // Null needs a loaded list without an active program. Until the list and then the detail have
  // arrived the value is undefined, so callers can tell "none" from "not yet".
  const program = computed(() =>
    programs.data.value && id.value === '' ? null : detail.data.value,
  )
  return {
    program,
    query: joinQueries(program, [programs, detail], [daysStatus]),
  }
}

/** Never taken from the cache: the trainer may have changed the permission or the alternatives. */
export const useSubstitutionCandidates = (
  place: MaybeRefOrGetter<EntryPlace>,
  search: MaybeRefOrGetter<ExerciseSearchParams>,
  enabled: MaybeRefOrGetter<boolean>,
) =>
  useQuery(() => {
    const { programId, dayId, entryId } = toValue(place)
    const filters = toValue(search)
    // The filters belong to the key, so a new search is a new query; the previous list stays as a
    // placeholder until its answer comes. With `gcTime` 0 an answer is dropped once no component
    // uses it.
    return {
      queryKey: queryKeys.clientSubstitutionCandidates.list(programId, dayId, entryId, filters),
      queryFn: () =>
        myProgramsApi.getSubstitutionCandidates({ programId, dayId, entryId }, filters),
      placeholderData: keepPreviousData,
      enabled: toValue(enabled),
      staleTime: 0,
      gcTime: 0,
    }
  })

export const useClientWorkoutSummary = (
  clientId: RecordId,
  queryScope?: MaybeRefOrGetter<string | null | undefined>,
) =>
  useQueryById(
    clientId,
    (id) => queryKeys.workouts.clientSummary(id, toValue(queryScope)),
    clientWorkoutsApi.getSummary,
  )

type Id = MaybeRefOrGetter<string>

/** The dates on which a training day was recorded, latest first. */
export const useDayDates = (scope: WorkoutScope, programId: Id, dayId: Id) =>
  useQuery(() => {
    const ids = [toValue(programId), toValue(dayId)] as const
    return {
      queryKey: scope.keys.dayDates(...ids),
      queryFn: () => workoutsApi(scope).getDayDates(...ids),
      enabled: !ids.includes(''),
    }
  })

/** The results of one date, null when there are none. Without a date no request is sent. */
export const useDaySummary = (
  scope: WorkoutScope,
  programId: Id,
  dayId: Id,
  date: MaybeRefOrGetter<string | undefined>,
) =>
  useQuery(() => {
    // A missing date becomes '', so the one check below covers it: ['p', 'd', ''] stays disabled.
    const ids = [toValue(programId), toValue(dayId), toValue(date) ?? ''] as const
    return {
      queryKey: scope.keys.daySummary(...ids),
      queryFn: () => workoutsApi(scope).getDaySummary(...ids),
      enabled: !ids.includes(''),
    }
  })

const FEEDBACK_PAGE = 20

/** The trainer's feedback on the client's results. */
export const useMyFeedback = () =>
  useInfiniteQuery({
    queryKey: my.feedback(),
    queryFn: ({ pageParam }) => myProgramsApi.getFeedback(FEEDBACK_PAGE, pageParam),
    staleTime: 0, // opened from a notification about new feedback
    initialPageParam: 0,
    // The page parameter is an offset, the count of items loaded so far: after two full pages it
    // is 40. A page of 7 ends the list. With exactly 40 items a third request returns an empty
    // page, and that ends it.
    getNextPageParam: (last, pages) =>
      last.length < FEEDBACK_PAGE ? undefined : pages.flat().length,
  })
