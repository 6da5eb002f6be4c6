import type { Columns, Role } from './columns'
import { tidy } from './measures'
import { readScheme, readWork, type Work } from './work'

export interface RecognisedExercise {
  name: string
  work: Work
  note: string | null
  /** Whether the row contains sets, repetitions or time, even if they can't be read. */
  isPlanned: boolean
}

interface Cell {
  role: Role
  text: string
}

export const hasWork = ({ work: { sets, seconds, meters } }: RecognisedExercise): boolean =>
  (sets ?? seconds ?? meters) !== undefined

/** Roles of columns that describe the work. */
const WORK: readonly Role[] = ['scheme', 'oneSet', 'sets', 'reps', 'week', 'time']

/** The amount at the end of a name, as in "Бег 20 мин". */
const AMOUNT_AT_END = /\d[\d.,:-]* *(мин|сек|км|м(?![а-я]))[а-я]*\.?$/

/** Removes numbering, and punctuation before the sets. */
function cleanName(text: string): string {
  const numbering = /^\s*(№?\s*\d+\s*[.)]|[A-ZА-Я]\s*[.)]|[A-ZА-Я]\d\s*[.:)]?)\s+/
  return text
    .replace(numbering, '')
    .replace(/[\s:;,.(–—-]+$/, '')
    .trim()
    .slice(0, 200)
}

/** The role of a cell without a header, by its content. */
function guessRole(text: string, hasSets: boolean): Role {
  const words = tidy(text)
  if (readScheme(words)) return 'scheme'
  if (/\d *(кг|kg)/.test(words)) return 'weight'
  if (/\d *(мин|сек)|^\d+:\d\d/.test(words)) return hasSets ? 'rest' : 'time'
  return 'note'
}

function guessCells(cells: readonly string[]): Cell[] {
  const hasSets = cells.some((text) => readScheme(tidy(text)))
  const first = cells.findIndex((text) => /[a-zа-яё]{3}/i.test(text))
  return cells.flatMap((text, at) => {
    if (at < first || !text) return []
    return { role: at === first ? 'name' : guessRole(text, hasSets), text }
  })
}

/** Of several columns with the same role, the first one counts: it is that of the first week. */
function findCells(cells: readonly string[], columns: Columns): Cell[] {
  const firstOfKind = columns.filter(
    (column, at) => column && columns.findIndex((other) => other?.role === column.role) === at,
  )
  return firstOfKind.flatMap((column) => {
    const text = column && cells[columns.indexOf(column)]
    if (!column || !text) return []
    return { role: column.role, text: /\d$/.test(text) ? `${text} ${column.unit}`.trim() : text }
  })
}

/** Reads a row's exercise by the columns' headers or, without headers, by the cells' content. */
export function readExercise(
  row: readonly string[],
  columns: Columns | null,
): RecognisedExercise | null {
  const cells = columns ? findCells(row, columns) : guessCells(row)
  const title = cells.find(({ role }) => role === 'name')?.text ?? ''
  // The name's cell may contain everything: "Присед 60 кг 3х10".
  const schemeAt = readScheme(tidy(title))?.start ?? tidy(title).search(AMOUNT_AT_END)
  const scheme = schemeAt === -1 ? '' : title.slice(schemeAt)
  const words = title.slice(0, title.length - scheme.length)
  const [load = ''] = (scheme && /\d[\d.,]* *кг[ ,]*$/i.exec(words)) ?? []
  const name = cleanName(words.slice(0, words.length - load.length))
  if (!/[a-zа-яё]{3}/i.test(name)) return null
  const told: Cell[] = [
    ...cells.filter(({ role }) => role !== 'name' && role !== 'day'),
    ...(scheme ? [{ role: 'scheme', text: scheme } as const] : []),
    ...(load ? [{ role: 'weight', text: load } as const] : []),
  ]
  const { work, remarks } = readWork(told)
  return {
    name,
    work,
    note: remarks.join('; ') || null,
    isPlanned: told.some(({ role }) => WORK.includes(role)),
  }
}
