import type { LocalDate } from '@/core/dates'
import { formatChartDate } from '@/core/format'

export interface DateLabel {
  text: string
  /** The x coordinate of the label's centre. */
  x: number
  width: number
}

const GAP = 6

/** Whether the dates span a year or more, so that labels need the year. */
export function spansYears(dates: readonly LocalDate[]): boolean {
  const [first, last] = [dates.at(0), dates.at(-1)]
  if (!first || !last) return false
  return last >= `${Number(first.slice(0, 4)) + 1}${first.slice(4)}`
}

export const writeDate = (date: LocalDate, withYear: boolean): string =>
  withYear ? `${formatChartDate(date)} ${date.slice(0, 4)}` : formatChartDate(date)

/** The chart's accessible description: "12 янв 66.9 кг, 13 апр 62.5 кг". */
export function describeEnds(
  dates: readonly LocalDate[],
  describe: (index: number) => string,
): string {
  const withYear = spansYears(dates)
  const ends = dates.map((date, index) => ({ date, index }))
  return (ends.length > 1 ? [...ends.slice(0, 1), ...ends.slice(-1)] : ends)
    .map(({ date, index }) => `${writeDate(date, withYear)} ${describe(index)}`)
    .join(', ')
}

/** The smallest distance between the centres of two labels. */
export const findLabelRoom = (one: DateLabel, other: DateLabel): number =>
  (one.width + other.width) / 2 + GAP

type FindRoom<Thing> = (one: Thing, other: Thing) => number

export const areApart = <Thing extends { x: number }>(
  one: Thing,
  other: Thing,
  findRoom: FindRoom<Thing>,
): boolean => Math.abs(one.x - other.x) > findRoom(one, other) - 0.01

/** Removes labels that would overlap. The last one is always kept. */
export function thinOut<Thing extends { x: number }>(
  things: readonly Thing[],
  findRoom: FindRoom<Thing>,
): Thing[] {
  const last = things.at(-1)
  if (!last) return []
  const kept: Thing[] = []
  for (const thing of things.slice(0, -1)) {
    const before = kept.at(-1)
    const hasRoom = !before || areApart(thing, before, findRoom)
    if (hasRoom && areApart(thing, last, findRoom)) kept.push(thing)
  }
  return [...kept, last]
}

/** Evenly distributed indexes, as many as have room, always with the first and the last one. */
export function spreadIndexes(count: number, plotWidth: number, room: number): number[] {
  const labels = Math.min(count, Math.max(2, Math.floor(plotWidth / room) + 1))
  const gap = labels > 1 ? (count - 1) / (labels - 1) : 0
  return Array.from({ length: labels }, (_, label) => Math.round(label * gap))
}

/** All indexes up to a count of eight; of more, about six evenly distributed ones and the last. */
export function pickIndexes(count: number): number[] {
  const step = count <= 8 ? 1 : Math.ceil(count / 6)
  const indexes = Array.from({ length: count }, (_, index) => index)
  return indexes.filter((index) => index % step === 0 || index === count - 1)
}
