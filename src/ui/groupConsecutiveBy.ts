export interface GroupRun<Item, Key> {
  groupId: NonNullable<Key> | null
  entries: Item[]
}

/** Groups neighbouring items with the same key; later items with that key form a new group. */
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
