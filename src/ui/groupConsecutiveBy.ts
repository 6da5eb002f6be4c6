export interface GroupRun<Item, Key> {
  groupId: NonNullable<Key> | null
  entries: Item[]
}

/** Neighbours with one key form a run; the same key further on starts another. */
export function groupConsecutiveBy<Item, Key>(
  items: readonly Item[],
  keyOf: (item: Item) => Key,
): GroupRun<Item, Key>[] {
  const runs: GroupRun<Item, Key>[] = []
  let current: { key: Key; entries: Item[] } | undefined
  for (const item of items) {
    const key = keyOf(item)
    if (current && current.key === key) {
      current.entries.push(item)
    } else {
      current = { key, entries: [item] }
      runs.push({ groupId: key ?? null, entries: current.entries })
    }
  }
  return runs
}
