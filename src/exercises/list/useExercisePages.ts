import type { UseQueryReturnType } from '@tanstack/vue-query'
import { computed, watch, type Ref } from 'vue'

import type { Exercise, ExercisePage, SystemExercise } from '@/domain/exercise'
import { usePagination } from '@/ui/usePagination'

import type { ExerciseSearchParams } from '../search'

type UseList<Item extends Exercise | SystemExercise> = (
  search: () => ExerciseSearchParams,
) => UseQueryReturnType<ExercisePage<Item>, Error>

/** One list of exercises, of which a page is on screen. */
export function useExercisePages<Item extends Exercise | SystemExercise>(
  useList: UseList<Item>,
  search: Readonly<Ref<ExerciseSearchParams>>,
  pageSize: number,
) {
  const { page, totalPages, paginationInfo, setPage, setTotalCount } = usePagination(pageSize)
  // At once: the new search must not be asked for the page where the old one was left.
  watch(search, () => setPage(1), { flush: 'sync' })

  const query = useList(() => ({ page: page.value, pageSize, ...search.value }))
  const { isError, isFetching, isPaused, isPlaceholderData, errorUpdateCount, refetch } = query
  // While there is no connection, the answer to another search must not pass for one to this.
  const data = computed(() =>
    isPaused.value && isPlaceholderData.value ? undefined : query.data.value,
  )
  const isMissing = (): boolean => isPaused.value || errorUpdateCount.value > 0
  watch(
    [data, isFetching],
    ([answer]) => {
      if (!answer) return
      setTotalCount(answer.totalCount)
      if (!isFetching.value) setPage(page.value) // the last page may have gone with its exercises
    },
    { immediate: true },
  )

  /** Nothing on this page, but on others: the list is on its way to one of them. */
  const isBetweenPages = (): boolean =>
    data.value?.items.length === 0 &&
    data.value.totalCount > 0 &&
    (isFetching.value || isPlaceholderData.value)

  return {
    get items(): readonly Item[] {
      return data.value?.items ?? []
    },
    get totalCount(): number | undefined {
      return data.value?.totalCount
    },
    get page() {
      return page.value
    },
    /** Without an answer to a new search nobody knows of further pages. */
    get totalPages() {
      return data.value || page.value > 1 ? totalPages.value : 1
    },
    get paginationInfo() {
      return paginationInfo.value
    },
    get isLoading() {
      return data.value ? isBetweenPages() : !isMissing()
    },
    get isFetching() {
      return isFetching.value
    },
    get isRefreshing() {
      return isFetching.value && data.value !== undefined
    },
    /** With items, the answer before is still shown. */
    get hasFailed() {
      return data.value ? isError.value : isMissing()
    },
    get hasAnswer() {
      return data.value !== undefined
    },
    refetch,
    setPage,
  }
}

export type ExercisePages<Item extends Exercise | SystemExercise> = ReturnType<
  typeof useExercisePages<Item>
>
