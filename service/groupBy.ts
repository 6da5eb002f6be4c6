/** Keeps the order of the rows. */
export function groupBy<T>(rows: Iterable<T>, keyOf: (row: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>()
  for (const row of rows) {
    const key = keyOf(row)
    const known = groups.get(key)
    // The map holds this same array, so pushing is enough; only new keys need set.
    if (known) known.push(row)
    else groups.set(key, [row])
  }
  return groups
}
