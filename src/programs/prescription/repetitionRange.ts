import { findLimitFault } from '@/domain/figureLimits'
import { SET_LIMITS } from '@/domain/figureLimits'
import type { SetTargets } from '@/domain/prescription'

type Range = Pick<SetTargets, 'repsMin' | 'repsMax'>

/** If the minimum exceeds the maximum, the one that wasn't typed last is adjusted. */
export function correctRange(range: Range, typed: keyof Range): Range {
  const { repsMin, repsMax } = range
  const last = range[typed]
  const isInOrder = repsMin === null || repsMax === null || repsMin <= repsMax
  return isInOrder || findLimitFault(SET_LIMITS.reps, last)
    ? { repsMin, repsMax }
    : { repsMin: last, repsMax: last }
}
