import type { QueryClient } from '@tanstack/vue-query'

/** Functions that check for work that a reload would destroy: uploads, running writes, unsaved input. */
const tests = new Set<() => boolean>()
let running = 0

/** Returns the function that ends the work. */
export function beginUnsafeWork(): () => void {
  let isRunning = true
  running += 1
  return () => {
    if (isRunning) running -= 1
    isRunning = false
  }
}

/** Returns the function that unregisters `hasWork`. */
export function registerUnsafeWork(hasWork: () => boolean): () => void {
  tests.add(hasWork)
  return () => void tests.delete(hasWork)
}

export async function runAsUnsafeWork<Result>(action: () => Promise<Result>): Promise<Result> {
  const end = beginUnsafeWork()
  try {
    return await action()
  } finally {
    end()
  }
}

export function registerMutationsAsUnsafeWork(client: QueryClient): () => void {
  return registerUnsafeWork(() => client.isMutating() > 0)
}

function answersTrue(hasWork: () => boolean): boolean {
  try {
    return hasWork()
  } catch {
    return true // if a check fails, there may be unsaved work
  }
}

export function hasUnsafeWork(): boolean {
  return running > 0 || [...tests].some(answersTrue)
}
