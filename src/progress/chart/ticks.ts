export const toOneDecimal = (value: number): number => Math.round(value * 10) / 10

/** A line across a chart. */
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

/** Round values between two others, about five of them, for the lines across a chart. */
export function computeChartTicks(low: number, high: number): number[] {
  const step = findStep(low, high)
  const ticks: number[] = []
  for (let tick = Math.ceil(low / step) * step; tick <= high; tick += step) ticks.push(tick)
  const shown = ticks.length < 2 ? [low, (low + high) / 2, high] : ticks
  return [...new Set(shown.map(toOneDecimal))]
}

/** Each line lies at what its label says: two values that read the same are one. */
export function labelTicks(
  values: readonly number[],
  format: (value: number) => string = (value) => value.toFixed(1),
  /** What the last digit of a label stands for. */
  unit = 0.1,
): Tick[] {
  const rounded = new Set(values.map((value) => Math.round(value / unit)))
  return [...rounded].map((units) => {
    const value = units * unit
    return { value, label: format(value) }
  })
}
