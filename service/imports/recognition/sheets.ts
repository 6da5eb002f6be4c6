import type { ParsedSheet } from '@/domain/attachment'

import { readHeading } from './headings'

export interface PlanSheet {
  name: string
  rows: readonly (readonly string[])[]
}

/** A week's plan never has more rows. Reading the rest of a large file would block the service. */
const MOST_ROWS = 1000
const LONGEST_CELL = 500

const cleanCell = (text: string | null): string =>
  text?.slice(0, LONGEST_CELL).replaceAll(/\s+/g, ' ').trim() ?? ''

/** The columns in which days begin, if a row names several: "Понедельник | | Среда". */
function findDays(row: readonly string[]): number[] {
  const headings = row.map((text) => (text ? readHeading(text) : null))
  const columnsWith = (isDay: (heading: NonNullable<(typeof headings)[0]>) => boolean) =>
    headings.flatMap((heading, at) => (heading && isDay(heading) ? at : []))
  const weekdays = columnsWith(({ weekday }) => weekday !== null)
  const others = columnsWith(({ weekday, dayKey }) => weekday === null && dayKey !== null)
  return [weekdays, others].find((columns) => columns.length > 1) ?? []
}

/** Splits days in adjacent columns into separate sheets. */
function separateDays({ name, rows }: PlanSheet): PlanSheet[] {
  const tops = rows.flatMap((row, at) => (findDays(row).length > 0 ? at : []))
  if (tops.length === 0) return [{ name, rows }]
  return tops.flatMap((top, index) => {
    const row = rows[top] ?? []
    const days = findDays(row)
    return days.map((start, day) => ({
      name: row[start] ?? '',
      rows: rows.slice(top + 1, tops[index + 1]).map((cells) => cells.slice(start, days[day + 1])),
    }))
  })
}

export function prepareSheet({ name, rows }: ParsedSheet): PlanSheet[] {
  return separateDays({ name, rows: rows.slice(0, MOST_ROWS).map((row) => row.map(cleanCell)) })
}
