import type { UseQueryReturnType } from '@tanstack/vue-query'
import { computed, watch, type Ref } from 'vue'

import { usePagination } from './usePagination'

interface Page<Item> {
  items: Item[]
  /** The number of items on all pages. */
  totalCount: number
}

export interface PageRequest {
  page: number
  pageSize: number
}

type UseList<Item, Search> = (
  request: () => Search & PageRequest,
) => UseQueryReturnType<Page<Item>, Error>

/** One page of a paged list, with the functions for turning pages. */
export function usePagedQuery<Item, Search extends object>(
  useList: UseList<Item, Search>,
  search: Readonly<Ref<Search>>,
  initialPageSize: number,
) {
  const pagination = usePagination(initialPageSize)
  const { page, pageSize, totalPages, totalCount, paginationInfo, setPage, setTotalCount } =
    pagination
  // Synchronous, so that the new search isn't requested with the old page number first.
  watch(search, () => setPage(1), { flush: 'sync' })

  const query = useList(() => ({
    page: page.value,
    pageSize: pageSize.value,
    ...search.value,
  }))
  const { isFetching, isPaused, isPlaceholderData } = query

  /** The page is empty because the list has become shorter; the last page follows. */
  const isBetweenPages = ({ items, totalCount }: Page<Item>): boolean =>
    items.length === 0 && totalCount > 0 && (isFetching.value || isPlaceholderData.value)

  // Offline, results of the former search must not look like those of the new one.
  const answer = computed(() =>
    isPaused.value && isPlaceholderData.value ? undefined : query.data.value,
  )
  watch(
    [answer, isFetching],
    ([current]) => {
      if (!current) return
      setTotalCount(current.totalCount)
      if (!isFetching.value) setPage(page.value) // the page may no longer exist
    },
    { immediate: true },
  )

  /**
   * Whether the number of items is known. After a new search, which opens page 1, it is unknown until the
   * answer.
   */
  const isKnown = (): boolean => answer.value !== undefined || page.value > 1

  return {
    /** Undefined until the search has an answer. */
    get data(): Page<Item> | undefined {
      return answer.value && !isBetweenPages(answer.value) ? answer.value : undefined
    },
    get items(): readonly Item[] {
      return answer.value?.items ?? []
    },
    get totalCount(): number | undefined {
      return isKnown() ? totalCount.value : undefined
    },
    get page() {
      return page.value
    },
    get pageSize() {
      return pageSize.value
    },
    get totalPages() {
      return isKnown() ? totalPages.value : 1
    },
    get paginationInfo() {
      return paginationInfo.value
    },
    /** Whether the visible items belong to the current search and page. */
    get isCurrent() {
      return !isPlaceholderData.value && !query.isPending.value
    },
    get isPlaceholderData() {
      return isPlaceholderData.value
    },
    get dataUpdatedAt() {
      return query.dataUpdatedAt.value
    },
    get isFetching() {
      return isFetching.value
    },
    get isRefreshing() {
      return isFetching.value && answer.value !== undefined
    },
    get isPaused() {
      return isPaused.value
    },
    get isError() {
      return query.isError.value
    },
    get errorUpdateCount() {
      return query.errorUpdateCount.value
    },
    refetch: query.refetch,
    setPage,
    setPageSize: pagination.setPageSize,
  }
}

export type PagedQuery<Item> = ReturnType<typeof usePagedQuery<Item, object>>
