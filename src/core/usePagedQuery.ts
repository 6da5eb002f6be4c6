import type { UseQueryReturnType } from '@tanstack/vue-query'
import { computed, watch, type Ref } from 'vue'

import { usePagination } from './usePagination'

interface Page<Item> {
  items: Item[]
  /** Over all pages. */
  totalCount: number
}

export interface PageRequest {
  page: number
  pageSize: number
}

type UseList<Item, Search> = (
  request: () => Search & PageRequest,
) => UseQueryReturnType<Page<Item>, Error>

/** A list that the service gives out page by page, of which one page is on screen. */
export function usePagedQuery<Item, Search extends object>(
  useList: UseList<Item, Search>,
  search: Readonly<Ref<Search>>,
  initialPageSize: number,
) {
  const pagination = usePagination(initialPageSize)
  const { page, pageSize, totalPages, totalCount, paginationInfo, setPage, setTotalCount } =
    pagination
  // At once: the new search must not be asked for the page where the old one was left.
  watch(search, () => setPage(1), { flush: 'sync' })

  const query = useList(() => ({
    page: page.value,
    pageSize: pageSize.value,
    ...search.value,
  }))
  const { isFetching, isPaused, isPlaceholderData } = query

  /** Nothing on this page, but on others: the list is on its way to one of them. */
  const isBetweenPages = ({ items, totalCount }: Page<Item>): boolean =>
    items.length === 0 && totalCount > 0 && (isFetching.value || isPlaceholderData.value)

  // While there is no connection, the answer to another search must not pass for one to this.
  const answer = computed(() =>
    isPaused.value && isPlaceholderData.value ? undefined : query.data.value,
  )
  watch(
    [answer, isFetching],
    ([current]) => {
      if (!current) return
      setTotalCount(current.totalCount)
      if (!isFetching.value) setPage(page.value) // the last page may have gone with its items
    },
    { immediate: true },
  )

  /** Without an answer to a new search nobody knows how much there is; a later page belongs to one. */
  const isKnown = (): boolean => answer.value !== undefined || page.value > 1

  return {
    /** Undefined while there is nothing to show of this search. */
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
    /** Whether the items are those of this search and page, or nothing can be told of them. */
    get isCurrent() {
      return !isPlaceholderData.value && !query.isPending.value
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

/** A paged list as it is handed to components. */
export type PagedQuery<Item> = ReturnType<typeof usePagedQuery<Item, object>>
