import type { Query } from '@tanstack/vue-query'
import { shallowReactive, unref, type MaybeRef } from 'vue'

/** By their `dataUpdatedAt`, which is all that screens know of an answer's origin. */
const outdated = shallowReactive(new Set<number>())

/** Marks a query's answer as known to be outdated, until the next one. */
export const doubtAnswer = ({ state }: Query): void => void outdated.add(state.dataUpdatedAt)

export interface Answer {
  data: MaybeRef<unknown>
  dataUpdatedAt?: MaybeRef<number>
  isFetching: MaybeRef<boolean>
  /** Whether the request is waiting for a connection. */
  isPaused: MaybeRef<boolean>
  /** Whether this is the answer to another search, shown until the right one is there. */
  isPlaceholderData?: MaybeRef<boolean>
  /** Given by combined queries instead of `dataUpdatedAt`. */
  isOutdated?: MaybeRef<boolean>
}

/**
 * Whether newer data exist, or are likely after a long time, and haven't come yet. Until then, an answer
 * doesn't prove that there is nothing.
 */
export function isOutdated(answer: Answer): boolean {
  if (answer.isOutdated !== undefined) return unref(answer.isOutdated)
  if (unref(answer.data) === undefined) return false
  const isAwaited = unref(answer.isFetching) || unref(answer.isPaused)
  const time = unref(answer.dataUpdatedAt)
  // What comes from the device's storage gets its age only a moment later.
  if (time === 0) return !isAwaited && !unref(answer.isPlaceholderData)
  return time !== undefined && isAwaited && outdated.has(time)
}
