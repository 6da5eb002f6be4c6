import { keepPreviousData, useQuery, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { isRequestIdentityChangedError } from '@/core/identityChange'
import { createOnce } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { listOwnExercises, queryKeys } from '@/core/queryKeys'
import type { Exercise, ExercisePage, SystemExercise } from '@/domain/exercise'

import { exercisesApi, systemExercisesApi, type ExerciseUpdate } from './api'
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
    const normalized = normalizeExerciseSearchParams(toValue(search))
    return {
      queryKey: toKey(normalized),
      queryFn: () => read(normalized),
      placeholderData: keepPreviousData,
      initialData: () => findAhead?.(normalized)?.data,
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

const listLibrary = (): QueryKey[] => [...listOwnExercises(), queryKeys.dashboard.all()]

/** Adds an exercise to the library. A retry first checks whether the lost request has already added it. */
function useAddition<Input extends { name: string }>(
  send: (input: Input) => Promise<unknown>,
  isIt: (exercise: Exercise, input: Input) => boolean,
) {
  const queryClient = useQueryClient()
  const listSeen = (): string[] =>
    queryClient
      .getQueriesData<Partial<ExercisePage<Exercise>>>({ queryKey: queryKeys.exercises.all() })
      .flatMap(([, page]) => page?.items?.map(({ id }) => id) ?? [])

  return createOnce<Input, string[], unknown>({
    toKey: (input) => JSON.stringify(input),
    remember: listSeen,
    send,
    async find(input, seenIds) {
      const searchTerm = input.name.trim()
      const { items } = await exercisesApi.getExercises({ searchTerm, pageSize: 50 })
      return items.find((exercise) => !seenIds.includes(exercise.id) && isIt(exercise, input))
    },
  })
}

export const useCreateExercise = () =>
  useWrite({
    write: useAddition(
      exercisesApi.createExercise,
      ({ name, exerciseTypeId }, entered) =>
        name === entered.name.trim() && exerciseTypeId === entered.exerciseTypeId,
    ),
    ifLost: 'looksItself',
    listStale: listLibrary,
    failure: 'Ошибка при создании упражнения',
  })

export const useUpdateExercise = () =>
  useWrite({
    write: ({ id, data }: { id: string; data: ExerciseUpdate }) =>
      exercisesApi.updateExercise(id, data),
    ifLost: 'looksItself',
    listStale: listOwnExercises,
    failure: 'Ошибка при обновлении упражнения',
  })

export const useDeleteExercise = () =>
  useWrite({
    write: exercisesApi.deleteExercise,
    ifLost: 'looksItself',
    listStale: () => [...listLibrary(), queryKeys.programs.all()],
    failure: 'Ошибка при удалении',
  })

export const useCloneSystemExercise = () =>
  useWrite({
    write: useAddition(
      ({ id }: Pick<SystemExercise, 'id' | 'name'>) => systemExercisesApi.cloneSystemExercise(id),
      ({ systemExerciseId }, { id }) => systemExerciseId === id,
    ),
    ifLost: 'looksItself',
    listStale: listLibrary,
    failure: 'Не удалось добавить упражнение',
  })

export interface BulkCloneOutcome {
  addedCount: number
  failedCount: number
}

/** Clones all exercises; single failures don't stop the others but are counted. */
export async function cloneSystemExercises(ids: readonly string[]): Promise<BulkCloneOutcome> {
  const clones = await Promise.allSettled(
    ids.map((id) => systemExercisesApi.cloneSystemExercise(id)),
  )
  const failures = clones.filter((clone) => clone.status === 'rejected')
  const identityChange = failures.find(({ reason }) => isRequestIdentityChangedError(reason))
  if (identityChange) throw identityChange.reason
  return { addedCount: ids.length - failures.length, failedCount: failures.length }
}

export const useCloneSystemExercises = () =>
  useWrite({ write: cloneSystemExercises, ifLost: 'looksItself', listStale: listLibrary })
