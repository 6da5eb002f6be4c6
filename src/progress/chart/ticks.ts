import { round } from '@/domain/rounding'

/** A horizontal grid line with its label. */
export interface Tick {
  value: number
  label: string
}

function findStep(low: number, high: number): number {
  const rough = (high - low) / 4
  const magnitude = 10 ** Math.floor(Math.log10(rough))
  const share = rough / magnitude
  if (share < 1.5) return magnitude
  if (share < 3) return 2 * magnitude
  return share < 7 ? 5 * magnitude : 10 * magnitude
}

/** About five round values between `low` and `high` for the grid lines. */
export function computeChartTicks(low: number, high: number): number[] {
  const step = findStep(low, high)
  const ticks: number[] = []
  for (let tick = Math.ceil(low / step) * step; tick <= high; tick += step) ticks.push(tick)
  const shown = ticks.length < 2 ? [low, (low + high) / 2, high] : ticks
  return [...new Set(shown.map((value) => round(value, 1)))]
}

/** Rounds values to what their labels show and removes duplicates. */
export function labelTicks(
  values: readonly number[],
  format: (value: number) => string = (value) => value.toFixed(1),
  /** The smallest unit shown in a label. */
  unit = 0.1,
): Tick[] {
  const rounded = new Set(values.map((value) => Math.round(value / unit)))
  return [...rounded].map((units) => {
    const value = units * unit
    return { value, label: format(value) }
  })
}
