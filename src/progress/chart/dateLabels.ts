import type { LocalDate } from '@/core/dates'
import { formatChartDate } from '@/core/format'

export interface DateLabel {
  text: string
  /** Its middle. */
  x: number
  width: number
}

const GAP = 6

/** Whether the days lie so far apart that a day and its month could be of two years. */
export function spansYears(dates: readonly LocalDate[]): boolean {
  const [first, last] = [dates.at(0), dates.at(-1)]
  if (!first || !last) return false
  return last > `${Number(first.slice(0, 4)) + 1}${first.slice(4)}`
}

export const writeDate = (date: LocalDate, withYear: boolean): string =>
  withYear ? `${formatChartDate(date)} ${date.slice(0, 4)}` : formatChartDate(date)

/** "12 янв 66.9 кг, 13 апр 62.5 кг": what a chart says to those who can't see it. */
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

/** How far apart the middles of two labels have to be. */
export const findLabelRoom = (one: DateLabel, other: DateLabel): number =>
  (one.width + other.width) / 2 + GAP

type FindRoom<Thing> = (one: Thing, other: Thing) => number

export const areApart = <Thing extends { x: number }>(
  one: Thing,
  other: Thing,
  findRoom: FindRoom<Thing>,
): boolean => Math.abs(one.x - other.x) > findRoom(one, other) - 0.01

/** The last one stays, and of the others those that touch none before them. */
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

/** As many as have room, the first and the last one among them. */
export function spreadIndexes(count: number, plotWidth: number, room: number): number[] {
  const labels = Math.min(count, Math.max(2, Math.floor(plotWidth / room) + 1))
  const gap = labels > 1 ? (count - 1) / (labels - 1) : 0
  return Array.from({ length: labels }, (_, label) => Math.round(label * gap))
}

/** All of up to eight; of more about every sixth part, and the last one. */
export function pickIndexes(count: number): number[] {
  const step = count <= 8 ? 1 : Math.ceil(count / 6)
  const indexes = Array.from({ length: count }, (_, index) => index)
  return indexes.filter((index) => index % step === 0 || index === count - 1)
}
