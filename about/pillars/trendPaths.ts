/** The plot area within the weight chart's view box. */
export const plot = { left: 40, right: 526, top: 14, bottom: 174 } as const

/**
 * The horizontal scale is fixed at ten days, 54 units apart, so the points keep their places while
 * more are added.
 */
const LAST_INDEX = 9
/**
 * Fixed bounds keep the line from rescaling as days are added. A weight outside them would be
 * drawn outside the plot area.
 */
const WEIGHTS = { min: 67.8, max: 68.6 } as const
const AVERAGED_DAYS = 7

export const xOf = (index: number): number =>
  plot.left + (index / LAST_INDEX) * (plot.right - plot.left)

/**
 * SVG's y axis points down, hence the subtraction: 67.8 lies at 174, 68.2 at 94 and 68.6 at 14.
 */
export const yOf = (weight: number): number =>
  plot.bottom - ((weight - WEIGHTS.min) / (WEIGHTS.max - WEIGHTS.min)) * (plot.bottom - plot.top)

type Point = readonly [x: number, y: number]

const joinPoints = (points: Point[]): string =>
  points
    .map(([x, y], index) => `${index === 0 ? 'M' : 'L'} ${x.toFixed(1)} ${y.toFixed(1)}`)
    .join(' ')

/**
 * `start` is the day of the first value. Averages pass 6, which puts each one at the last day of
 * its week.
 */
export const toLinePath = (values: number[], start = 0): string =>
  joinPoints(values.map((value, index) => [xOf(start + index), yOf(value)]))

export function toAreaPath(values: number[]): string {
  // Without values there is no first point, and the path would begin with a line command.
  if (values.length === 0) return ''
  const [first, last] = [xOf(0), xOf(values.length - 1)].map((x) => x.toFixed(1))
  const bottom = plot.bottom.toFixed(1)
  return `${toLinePath(values)} L ${last} ${bottom} L ${first} ${bottom} Z`
}

/** Moving averages over seven days. `maStartIdx` is the first day with an average, or −1. */
export function averageWeek(shown: number[]): { maPoints: number[]; maStartIdx: number } {
  // The slice leaves one element for each complete week, and none for fewer than seven days. Its
  // `index` is the week's first day.
  const maPoints = shown.slice(AVERAGED_DAYS - 1).map((_, index) => {
    const week = shown.slice(index, index + AVERAGED_DAYS)
    return week.reduce((sum, value) => sum + value, 0) / AVERAGED_DAYS
  })
  return { maPoints, maStartIdx: maPoints.length > 0 ? AVERAGED_DAYS - 1 : -1 }
}

/** A path within 70 × 24 units. Small differences aren't magnified. */
export function sparkPath(values: number[]): string {
  const min = Math.min(...values)
  // The lower limit also prevents a division by zero when all values are equal.
  const range = Math.max(0.4, Math.max(...values) - min)
  // Needs at least two values, otherwise the step isn't finite.
  const step = 70 / (values.length - 1)
  // Leaves 2 units free above and below: the least value lies at 22, the highest possible at 2.
  return joinPoints(values.map((value, index) => [index * step, 22 - ((value - min) / range) * 20]))
}

/**
 * Goes down to the lower edge and back. This fits because the last point is at x = 70.
 */
export const sparkArea = (values: number[]): string => `${sparkPath(values)} L 70 24 L 0 24 Z`
