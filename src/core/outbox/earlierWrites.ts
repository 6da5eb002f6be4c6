import type { LocalDate } from '../dates'
import { findKind, type WriteKind } from './kinds'
import { updateOpIfRevision } from './store'
import type { OutboxOp, OutboxOwner } from './types'

type Occasion = NonNullable<WriteKind['occasion']>

/** What people recorded for a trainer whom they have left: it waits here for that trainer's return. */
export interface EarlierWrites {
  /** How much there is of what they remember. */
  occasions: { words: Occasion['words']; count: number }[]
  /** Of all that, in their order. */
  dates: LocalDate[]
  /** Of the writes that nobody remembers by anything but that something was changed. */
  otherCount: number
  opIds: string[]
}

/** Null when there is nothing that the person does not know of. */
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

/** Once told, it is not told again. */
export async function acknowledgeEarlierWrites({ opIds }: EarlierWrites): Promise<void> {
  await Promise.all(
    opIds.map((opId) =>
      updateOpIfRevision(opId, undefined, (op) => ({ ...op, isKnownToWait: true })),
    ),
  )
}
