/*
 * Query and mutation hooks for the trainer's own exercises and the base catalogue. Both lists go
 * through one function that normalizes the search before it becomes the cache key and the request.
 * Writes go through `useWrite`, which is told what to do about a lost answer and which queries are
 * stale afterwards. Creating and cloning share `useAddition`, so that a repeated attempt can
 * recognise an exercise that is already there.
 */
import { keepPreviousData, useQuery, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { UnknownOutcomeError } from '@/core/errors'
import { isRequestIdentityChangedError } from '@/core/identityChange'
import { isSame } from '@/core/isSame'
import { createRecord } from '@/core/newRecords'
import { useWrite } from '@/core/queryHooks'
import { listOwnExercises, queryKeys } from '@/core/queryKeys'
import type { Exercise, ExercisePage, SystemExercise } from '@/domain/exercise'

import { exercisesApi, systemExercisesApi, type ExerciseUpdate, type NewExercise } from './api'
import { toExerciseUpdate, toFormValues } from './form/values'
import { findLibraryCopy } from './libraryCopies'
import { normalizeExerciseSearchParams, type ExerciseSearchParams } from './search'

export interface QueryOptions {
  enabled?: MaybeRefOrGetter<boolean>
}

interface ListOptions<Data> extends QueryOptions {
  /** What is known of the list before its answer, and when it was read. */
  findAhead?: (search: ExerciseSearchParams) => { data: Data; readAt: number } | undefined
}

/** Keeps the previous result on the screen while the next one is loading. */
function useExerciseList<Data>(
  search: MaybeRefOrGetter<ExerciseSearchParams>,
  toKey: (search: ExerciseSearchParams) => QueryKey,
  read: (search: ExerciseSearchParams) => Promise<Data>,
  { enabled = true, findAhead }: ListOptions<Data> = {},
) {
  return useQuery(() => {
    // Read inside the getter, so a change of `search` or `enabled` updates the query. Key and
    // request use the same form: group ids [3, 0, 3, 2] and [2, 3] share one cache entry.
    const normalized = normalizeExerciseSearchParams(toValue(search))
    return {
      queryKey: toKey(normalized),
      queryFn: () => read(normalized),
      placeholderData: keepPreviousData,
      // Unlike the placeholder, initial data is stored in the cache under this key, and it goes
      // before the previous result when something is found.
      initialData: () => findAhead?.(normalized)?.data,
      // Without this time the initial data would count as read just now, and a stale time could
      // hold back the request for newer data.
      initialDataUpdatedAt: () => findAhead?.(normalized)?.readAt,
      enabled: toValue(enabled),
    }
  })
}

export const useExercises = (
  search: MaybeRefOrGetter<ExerciseSearchParams>,
  options?: ListOptions<ExercisePage<Exercise>>,
) => useExerciseList(search, queryKeys.exercises.list, exercisesApi.getExercises, options)

export const useSystemExercises = (
  search: MaybeRefOrGetter<ExerciseSearchParams>,
  options?: ListOptions<ExercisePage<SystemExercise>>,
) =>
  useExerciseList(
    search,
    queryKeys.systemExercises.list,
    systemExercisesApi.getSystemExercises,
    options,
  )

/**
 * Needed because `sort` without a comparer orders numbers as text, with 10 before 2.
 */
const compare = (one: number, other: number): number => one - other

/**
 * Adding or deleting an exercise also makes the dashboard stale; an update refreshes the exercise
 * lists alone.
 */
const listLibrary = (): QueryKey[] => [...listOwnExercises(), queryKeys.dashboard.all()]

/** Adds an exercise to the library exactly once. */
function useAddition<Input extends { name: string }>(
  send: (input: Input) => Promise<unknown>,
  isIt: (exercise: Exercise, input: Input) => boolean,
) {
  // `useQueryClient` relies on injection, so the hooks built on this must be called during setup,
  // not from a click handler.
  const queryClient = useQueryClient()
  return createRecord({
    // Gathers the exercises of every cached list, whatever its search. A query without data yet
    // gives `undefined`, hence the empty fallback.
    listKnown: () =>
      queryClient
        .getQueriesData<Partial<ExercisePage<Exercise>>>({ queryKey: queryKeys.exercises.all() })
        .flatMap(([, page]) => page?.items ?? []),
    send: (input: Input) => send(input),
    // Looks by name and reads a single page of up to 50, so a match beyond that page is not seen
    // here.
    async list({ name }) {
      const { items } = await exercisesApi.getExercises({ searchTerm: name, pageSize: 50 })
      return items
    },
    isIt,
  })
}

/**
 * Group ids are compared as sorted lists, so [3, 2] equals [2, 3]. The other fields must be
 * strictly equal: `null` and `undefined` count as different. `toSorted` leaves the entered list as
 * it was.
 */
const holds = (exercise: Exercise, { muscleGroupIds, ...entered }: NewExercise): boolean =>
  isSame(
    exercise.muscleGroups.map(({ id }) => id).sort(compare),
    muscleGroupIds.toSorted(compare),
  ) &&
  (
    ['name', 'exerciseTypeId', 'equipmentTypeId', 'description', 'videoUrl', 'videoKey'] as const
  ).every((field) => exercise[field] === entered[field])

export const useCreateExercise = () =>
  useWrite({
    write: useAddition(exercisesApi.createExercise, holds),
    ifLost: 'looksItself',
    listStale: listLibrary,
    failure: 'Ошибка при создании упражнения',
  })

/**
 * Puts the group ids in order, so that `wasDone` doesn't take another order for another content.
 */
const sort = ({ muscleGroupIds, ...content }: ExerciseUpdate): ExerciseUpdate => ({
  ...content,
  muscleGroupIds: muscleGroupIds.toSorted((one, other) => one - other),
})

export const useUpdateExercise = () =>
  useWrite({
    write: ({ id, data }: { id: string; data: ExerciseUpdate }) =>
      exercisesApi.updateExercise(id, data),
    // Decides whether an update whose answer was lost was stored. The search uses the new name, so
    // an exercise missing from a complete result still has its old one and the answer is false.
    // With 50 of 70 results and no match nothing can be concluded, so it throws.
    async wasDone({ id, data }) {
      const search = { searchTerm: data.name, pageSize: 50 }
      const { items, totalCount } = await exercisesApi.getExercises(search)
      const stored = items.find((exercise) => exercise.id === id)
      if (!stored && totalCount > items.length)
        throw new Error('The exercise may be on another page')
      // The stored exercise is converted through the form values first, so both sides have the
      // shape of an update.
      return (
        stored !== undefined && isSame(sort(toExerciseUpdate(toFormValues(stored))), sort(data))
      )
    },
    listStale: listOwnExercises,
    failure: 'Ошибка при обновлении упражнения',
  })

export const useDeleteExercise = () =>
  useWrite({
    write: exercisesApi.deleteExercise,
    ifLost: 'sendAgain',
    // Programs are marked stale too, besides the library and the dashboard.
    listStale: () => [...listLibrary(), queryKeys.programs.all()],
    failure: 'Ошибка при удалении',
  })

type BaseExercise = Pick<SystemExercise, 'id' | 'name'>

/** Copies a base exercise to the library, unless it has a copy there. */
function useCloning() {
  const queryClient = useQueryClient()
  const clone = useAddition(
    ({ id }: BaseExercise) => systemExercisesApi.cloneSystemExercise(id),
    ({ systemExerciseId }, { id }) => systemExerciseId === id,
  )
  // The library is searched first, and an existing copy ends the call without a POST. Copies are
  // matched by `systemExerciseId`, so a renamed one still counts.
  return async (exercise: BaseExercise): Promise<unknown> =>
    (await findLibraryCopy(queryClient, exercise)) ?? clone(exercise)
}

export const useCloneSystemExercise = () =>
  useWrite({
    write: useCloning(),
    ifLost: 'looksItself',
    listStale: listLibrary,
    failure: 'Не удалось добавить упражнение',
  })

export interface BulkCloneOutcome {
  /**
   * Includes exercises that already had a copy, since their clone call succeeds as well.
   */
  addedCount: number
  failedCount: number
  /** Of these nobody knows whether they were added. */
  lostCount: number
}

/** Clones all exercises; single failures don't stop the others but are counted. */
async function cloneAll(
  exercises: readonly BaseExercise[],
  clone: (exercise: BaseExercise) => Promise<unknown>,
): Promise<BulkCloneOutcome> {
  // Starts all clones at once and waits for every one, so a rejection doesn't hide the results of
  // the others.
  const clones = await Promise.allSettled(exercises.map(clone))
  const failures = clones.filter((clone) => clone.status === 'rejected')
  // A changed identity concerns the whole batch: its error is thrown on and no counts are
  // returned, even if some clones succeeded.
  const identityChange = failures.find(({ reason }) => isRequestIdentityChangedError(reason))
  if (identityChange) throw identityChange.reason
  // Unknown outcomes are taken out of the failures: of four exercises with two rejections, one of
  // them unknown, 2 are added, 1 failed and 1 is lost.
  const lostCount = failures.filter(({ reason }) => reason instanceof UnknownOutcomeError).length
  return {
    addedCount: exercises.length - failures.length,
    failedCount: failures.length - lostCount,
    lostCount,
  }
}

/**
 * The write resolves even if every clone fails, so the caller has to read the counts; it rejects
 * only for a changed identity.
 */
export function useCloneSystemExercises() {
  const clone = useCloning()
  return useWrite({
    write: (exercises: readonly BaseExercise[]) => cloneAll(exercises, clone),
    ifLost: 'looksItself',
    listStale: listLibrary,
  })
}
