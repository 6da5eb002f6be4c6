import type { LocalDate } from '../dates'
import { findKind, type WriteKind } from './kinds'
import { updateOpIfRevision } from './store'
import type { OutboxOp, OutboxOwner } from './types'

type Occasion = NonNullable<WriteKind['occasion']>

/**
 * Unsent writes from the time with a client's former trainer. They are sent only if the client returns
 * there.
 */
export interface EarlierWrites {
  /** For example "2 workouts": how many workouts or other occasions the writes belong to. */
  occasions: { words: Occasion['words']; count: number }[]
  /** The dates of these workouts or other occasions, in ascending order. */
  dates: LocalDate[]
  /** The number of writes that belong to no occasion. */
  otherCount: number
  opIds: string[]
}

/**
 * Finds the unsent writes for a former trainer. Null if there are none, or if the notice about all of them
 * was closed.
 */
export function findEarlierWrites(
  ops: readonly OutboxOp[],
  { identityId, authorizationScopeId }: OutboxOwner,
): EarlierWrites | null {
  const earlier = ops.filter(
    (op) =>
      op.identityId === identityId &&
      op.authorizationScopeId !== authorizationScopeId &&
      !op.isKnownToWait,
  )
  if (earlier.length === 0) return null
  const dates = new Set<LocalDate>()
  const occasions = new Map<Occasion, Set<string>>()
  let otherCount = 0
  for (const op of earlier) {
    const occasion = findKind(op)?.occasion
    const found = occasion?.find(op)
    if (occasion && found) {
      dates.add(found.date)
      occasions.set(occasion, (occasions.get(occasion) ?? new Set()).add(found.id))
    } else otherCount += 1
  }
  return {
    occasions: [...occasions].map(([{ words }, { size: count }]) => ({ words, count })),
    dates: [...dates].sort(),
    otherCount,
    opIds: earlier.map(({ opId }) => opId),
  }
}

/** Marks the writes, so that the notice isn't shown again. */
export async function acknowledgeEarlierWrites({ opIds }: EarlierWrites): Promise<void> {
  await Promise.all(
    opIds.map((opId) =>
      updateOpIfRevision(opId, undefined, (op) => ({ ...op, isKnownToWait: true })),
    ),
  )
}
