export const toOneDecimal = (value: number): number => Math.round(value * 10) / 10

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
