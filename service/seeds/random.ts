import { digest } from '../ids'

export interface Random {
  /** From 0 up to, but not including, 1. */
  next: () => number
  between: (lowest: number, highest: number) => number
  /** A whole number, both ends included. */
  integer: (lowest: number, highest: number) => number
  chance: (probability: number) => boolean
  pick: <T>(list: readonly T[]) => T
  /** Normally distributed around 0 with this standard deviation. */
  noise: (spread: number) => number
}

/** Pseudo-random numbers, the same for the same seed (mulberry32). */
export function createRandom(seed: string | number): Random {
  let state = digest(String(seed)).readUInt32LE()

  function next(): number {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }
  const between = (lowest: number, highest: number): number => lowest + next() * (highest - lowest)
  const integer = (lowest: number, highest: number): number =>
    Math.floor(between(lowest, highest + 1))

  return {
    next,
    between,
    integer,
    chance: (probability) => next() < probability,
    pick<T>(list: readonly T[]): T {
      const picked = list[integer(0, list.length - 1)]
      if (picked === undefined) throw new Error('Nothing to pick from')
      return picked
    },
    noise: (spread) => (next() + next() + next() - 1.5) * 1.6 * spread,
  }
}
