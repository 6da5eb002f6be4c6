import { useQuery, useQueryClient, type QueryClient } from '@tanstack/vue-query'
import { toValue, watchEffect } from 'vue'

import { changeAnswer } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { Exercise, SystemExercise } from '@/domain/exercise'

import { exercisesApi, systemExercisesApi } from './api'
import type { QueryOptions } from './queries'
import { searchOnDevice, type ExerciseSearchParams } from './search'

export const CATALOG_PAGE_SIZE = 50
export const CATALOG_MAX_PAGES = 40
export const EXERCISE_CATALOG_STALE_MS = 30 * 60 * 1000

/** All exercises that can be chosen, for pickers that search on the device. */
export interface ExerciseCatalogIntro {
  trainerExercises: Exercise[]
  systemExercises: SystemExercise[]
}

interface CatalogPage<T> {
  items: T[]
  totalCount: number
  pageSize?: number
}

/** Reads all pages of a list. An exercise that moved to the next page meanwhile is kept only once. */
export async function fetchAllCatalogPages<T extends { id: string }>(
  search: ExerciseSearchParams,
  readPage: (search: ExerciseSearchParams) => Promise<CatalogPage<T>>,
  maxPages = CATALOG_MAX_PAGES,
): Promise<T[]> {
  const pageSize = Math.min(CATALOG_PAGE_SIZE, Math.max(1, search.pageSize ?? CATALOG_PAGE_SIZE))
  const found = new Map<string, T>()
  let pageCount = 1
  for (let page = 1; page <= pageCount; page++) {
    if (page > maxPages) throw new Error('Каталог упражнений превысил безопасный лимит загрузки')
    // oxlint-disable-next-line no-await-in-loop -- the answer contains the number of pages
    const answer = await readPage({ ...search, page, pageSize })
    const appliedSize = answer.pageSize && answer.pageSize > 0 ? answer.pageSize : pageSize
    pageCount = Math.max(pageCount, Math.ceil(answer.totalCount / appliedSize))
    for (const item of answer.items) if (!found.has(item.id)) found.set(item.id, item)
    if (answer.items.length === 0) break
  }
  return [...found.values()]
}

export async function loadExerciseCatalogIntro(): Promise<ExerciseCatalogIntro> {
  const everything = { pageSize: CATALOG_PAGE_SIZE, searchTerm: '' }
  const [trainerExercises, systemExercises] = await Promise.all([
    fetchAllCatalogPages(everything, exercisesApi.getExercises),
    fetchAllCatalogPages(everything, systemExercisesApi.getSystemExercises),
  ])
  return { trainerExercises, systemExercises }
}

const catalogQuery = {
  queryKey: queryKeys.exerciseCatalog.intro(),
  queryFn: loadExerciseCatalogIntro,
  staleTime: EXERCISE_CATALOG_STALE_MS,
}

export const useExerciseCatalogIntro = ({ enabled = true }: QueryOptions = {}) =>
  useQuery(() => ({ ...catalogQuery, enabled: toValue(enabled) }))

/**
 * Finds exercises before the service's answer, once the catalogue is on the device. What is found while the
 * catalogue is outdated or being read again may lack the trainer's last change, and counts as old.
 */
export function useSearchAhead() {
  const queryClient = useQueryClient()
  useExerciseCatalogIntro()
  const search =
    <Found extends Exercise | SystemExercise>(pick: (all: ExerciseCatalogIntro) => Found[]) =>
    (request: ExerciseSearchParams) => {
      const state = queryClient.getQueryState<ExerciseCatalogIntro>(catalogQuery.queryKey)
      if (!state?.data) return undefined
      const isCurrent = !state.isInvalidated && state.fetchStatus === 'idle'
      const readAt = isCurrent ? state.dataUpdatedAt : 0
      return { data: searchOnDevice(pick(state.data), request), readAt }
    }
  return {
    findOwn: search((all) => all.trainerExercises),
    findBase: search((all) => all.systemExercises),
  }
}

/** A base exercise's new copy in the trainer's library. */
export const toCopy = (exercise: SystemExercise, id: string): Exercise => ({
  ...exercise,
  id,
  systemExerciseId: exercise.id,
  videoUrl: null,
  videoKey: null,
  hasUploadedVideo: false,
  videoFileUrl: null,
})

/** Adds a copied base exercise, so that the next search needn't wait for the whole catalogue. */
export const addCopyToCatalogue = (queryClient: QueryClient, copy: Exercise): void =>
  changeAnswer<ExerciseCatalogIntro>(queryClient, catalogQuery.queryKey, (catalogue) => {
    const others = catalogue.trainerExercises.filter(({ id }) => id !== copy.id)
    const trainerExercises = [...others, copy].sort((a, b) => a.name.localeCompare(b.name, 'ru'))
    return { ...catalogue, trainerExercises }
  })

/** Prefetches the catalogue once; after a failure again when `enabled` becomes true the next time. */
export function prefetchExerciseCatalogIntro({
  enabled = navigator.onLine,
}: QueryOptions = {}): void {
  const queryClient = useQueryClient()
  let isStarted = false
  watchEffect(() => {
    if (isStarted || !toValue(enabled)) return
    isStarted = true
    queryClient.fetchQuery(catalogQuery).catch(() => {
      isStarted = false // ignored: the picker loads the catalogue again and shows errors
    })
  })
}
