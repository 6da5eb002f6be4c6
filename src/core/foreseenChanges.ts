import { shallowReactive } from 'vue'

/**
 * Expected results of running writes, in the order of their start. Screens apply them to the cached answers
 * without changing the cache: a refused write then needs no rollback, which could undo other changes.
 */
export function createForeseenChanges<Change extends object>() {
  const changes = shallowReactive(new Set<Change>())

  async function showWhile<Result>(change: Change, work: () => Promise<Result>): Promise<Result> {
    changes.add(change)
    try {
      return await work()
    } finally {
      changes.delete(change)
    }
  }
  return { list: (): Change[] => [...changes], showWhile }
}
