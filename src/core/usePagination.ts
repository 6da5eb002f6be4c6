/*
 * Keeps page, size and item count, and derives the number of pages and the label from them. The
 * returned state is read-only and changes through the setters. Set the count before choosing a
 * page, since an unknown list has just one. After the count shrinks, call `setPage` again with the
 * current page to bring it back into range.
 */
import { computed, readonly, ref } from 'vue'

/** Page number and size of a paged list. */
export function usePagination(initialPageSize = 10) {
  const page = ref(1)
  const pageSize = ref(initialPageSize)
  const totalCount = ref(0)

  // An empty list still has one page, so `setPage` has a valid range.
  const totalPages = computed(() => Math.ceil(totalCount.value / pageSize.value) || 1)
  const from = computed(() => (page.value - 1) * pageSize.value + 1)
  // The last page may be partly filled: page 3 of 41 items at 20 ends at 41, not 60.
  const to = computed(() => Math.min(page.value * pageSize.value, totalCount.value))
  const paginationInfo = computed(() =>
    totalCount.value === 0
      ? 'Нет записей'
      : `Показано ${from.value}–${to.value} из ${totalCount.value}`,
  )

  function setPage(wanted: number): void {
    page.value = Math.min(Math.max(1, wanted), totalPages.value)
  }

  function setPageSize(size: number): void {
    pageSize.value = size
    page.value = 1
  }

  /** Doesn't change the current page, even if it no longer exists. */
  function setTotalCount(count: number): void {
    totalCount.value = count
  }

  return {
    page: readonly(page),
    pageSize: readonly(pageSize),
    totalCount: readonly(totalCount),
    totalPages,
    paginationInfo,
    setPage,
    setPageSize,
    setTotalCount,
  }
}
