import type { SetTargets } from '@/domain/prescription'

type Range = Pick<SetTargets, 'repsMin' | 'repsMax'>

/** A minimum above the maximum takes it along, and the other way round: what was typed last holds. */
export function correctRange({ repsMin, repsMax }: Range, typed: keyof Range): Range {
  if (repsMin === null || repsMax === null || repsMin <= repsMax) return { repsMin, repsMax }
  const both = typed === 'repsMin' ? repsMin : repsMax
  return { repsMin: both, repsMax: both }
}
