/** The page numbers of a pager, at most seven entries; null is a gap. */
export function listPageSlots(page: number, totalPages: number): (number | null)[] {
  if (totalPages <= 7) return Array.from({ length: totalPages }, (_, index) => index + 1)
  const around = [page - 1, page, page + 1].filter((near) => near > 1 && near < totalPages)
  return [
    1,
    ...(page > 3 ? [null] : []),
    ...around,
    ...(page < totalPages - 2 ? [null] : []),
    totalPages,
  ]
}
