import { findLimitFault } from '@/domain/figureLimits'
import type { SetTargets } from '@/domain/prescription'
import { SET_LIMITS } from '@/domain/setLimits'

type Range = Pick<SetTargets, 'repsMin' | 'repsMax'>

/**
 * A minimum above the maximum takes it along, and the other way round: what was typed last holds, unless
 * it has to be typed again.
 */
export function correctRange(range: Range, typed: keyof Range): Range {
  const { repsMin, repsMax } = range
  const last = range[typed]
  const isInOrder = repsMin === null || repsMax === null || repsMin <= repsMax
  return isInOrder || findLimitFault(SET_LIMITS.reps, last)
    ? { repsMin, repsMax }
    : { repsMin: last, repsMax: last }
}
