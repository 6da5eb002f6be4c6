/**
 * Sorts, renumbers and rearranges lists whose items carry an id and a position. Functions that
 * take days sort them by position and then id first, so the stored array order doesn't matter
 * there, while renumbering and reordering go by the sequence they are given. New positions run
 * from 1 without gaps. Inputs are never mutated, and a change that can't be made gives null
 * instead of a partial result.
 */
interface Ordered {
  id: string
  order: number
}

/**
 * The id breaks ties, so items of equal order sort the same way whatever their order in the array.
 */
export function compareByOrderThenId(a: Ordered, b: Ordered): number {
  if (a.order !== b.order) return a.order - b.order
  return a.id < b.id ? -1 : a.id > b.id ? 1 : 0
}

/**
 * Goes by array position and doesn't sort, so callers must arrange the items first. An item that
 * already has the right number keeps its object identity.
 */
export function renumberOrder<T extends Ordered>(items: readonly T[]): T[] {
  return items.map((item, index) =>
    item.order === index + 1 ? item : { ...item, order: index + 1 },
  )
}

/** Null if an id is missing, unknown or repeated. */
export function reorderByIds<T extends Ordered>(
  items: readonly T[],
  ids: readonly string[],
): T[] | null {
  // The set catches repeats: b, c, c has the right length for three items but only two distinct
  // ids.
  if (ids.length !== items.length || new Set(ids).size !== ids.length) return null
  const itemsById = new Map(items.map((item) => [item.id, item]))
  // An unknown id adds nothing here, so b, c, x yields two of three items and the length check
  // below returns null.
  const reordered = ids.flatMap((id) => itemsById.get(id) ?? [])
  return reordered.length === items.length ? renumberOrder(reordered) : null
}

/** Whether the items have exactly these ids, in this order. */
export const isInOrder = (items: readonly Ordered[], ids: readonly string[]): boolean =>
  items.length === ids.length &&
  items.toSorted(compareByOrderThenId).every(({ id }, index) => id === ids[index])

export type Direction = 'up' | 'down'

/** Null when there is no neighbour on that side. */
export function swapWithNeighbour<T extends object>(
  items: readonly T[],
  from: number,
  direction: Direction,
): T[] | null {
  const to = direction === 'up' ? from - 1 : from + 1
  const item = items[from]
  const neighbour = items[to]
  // Both ends need the check, because `with(-1, …)` would count from the end and overwrite the
  // last item.
  return item && neighbour ? items.with(from, neighbour).with(to, item) : null
}

export function moveTrainingDay<T extends Ordered>(
  days: readonly T[],
  dayId: string,
  direction: Direction,
): T[] | null {
  const sorted = days.toSorted(compareByOrderThenId)
  // An unknown id gives -1. Moving down from there would aim at index 0, but the missing item at
  // -1 makes the swap return null.
  const from = sorted.findIndex((day) => day.id === dayId)
  const moved = swapWithNeighbour(sorted, from, direction)
  return moved && renumberOrder(moved)
}

export function nextSelectedDayAfterRemoval(
  days: readonly Ordered[],
  removedId: string,
): string | null {
  const sorted = days.toSorted(compareByOrderThenId)
  const removed = sorted.findIndex((day) => day.id === removedId)
  // Without this, an unknown id would select the first day, since -1 + 1 is 0.
  if (removed === -1) return null
  // The following day comes first, then the preceding one. With a, b, c, removing a or c selects
  // b.
  return (sorted[removed + 1] ?? sorted[removed - 1])?.id ?? null
}
