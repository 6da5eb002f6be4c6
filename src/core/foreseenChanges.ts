import { shallowReactive } from 'vue'

/**
 * Changes that the service has not answered yet, in the order in which they were begun. They are laid
 * over its answers and never written into them: what it refuses leaves nothing behind, neither on the
 * device nor in what others have changed meanwhile.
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
