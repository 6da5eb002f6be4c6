/**
 * The scale's five values: start of each band and position of its mark, as fractions of the width. The
 * middle band is wider, since most sets are rated there.
 */
export const DIFFICULTY_BANDS = [
  { value: 1, start: 0, notch: 0.08 },
  { value: 2, start: 0.17, notch: 0.27 },
  { value: 3, start: 0.38, notch: 0.5 },
  { value: 4, start: 0.61, notch: 0.72 },
  { value: 5, start: 0.82, notch: 0.92 },
] as const

/** The value at a position, given as a fraction of the width. */
export const findDifficulty = (fraction: number): number =>
  DIFFICULTY_BANDS.findLast(({ start }) => start <= fraction)?.value ?? 1

const STEPS: Readonly<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowDown: -1,
  ArrowRight: 1,
  ArrowUp: 1,
}
const VALUES: Readonly<Record<string, number | null>> = {
  Home: 1,
  End: 5,
  Backspace: null,
  Delete: null,
  0: null,
  1: 1,
  2: 2,
  3: 3,
  4: 4,
  5: 5,
}

/** The value after a key press; undefined for keys that the scale doesn't handle. */
export function stepDifficulty(current: number | null, key: string): number | null | undefined {
  const step = STEPS[key]
  return step ? Math.min(5, Math.max(1, (current ?? 0) + step)) : VALUES[key]
}
