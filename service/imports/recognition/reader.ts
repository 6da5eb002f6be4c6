import { isTimed } from '../names'
import { mergeHeaders, readHeader, type Columns } from './columns'
import { NAMELESS, nameDate, readHeading, type Heading } from './headings'
import { hasWork, readExercise, type RecognisedExercise } from './rows'
import type { PlanSheet } from './sheets'

export interface RecognisedDay extends Heading {
  exercises: RecognisedExercise[]
}

const TOTAL = /^(итого|всего|сумма)/i

type RowKind = 'nothing' | 'header' | 'heading' | 'exercise'

/** Reads training days row by row, until the second week begins. */
export class PlanReader {
  readonly days: RecognisedDay[] = []
  #isOver = false
  #week: number | null = null
  #sheetHeading = NAMELESS
  /** The heading above the next exercise. */
  #heading = NAMELESS
  /** The current training day; null until an exercise follows the heading. */
  #day: RecognisedDay | null = null
  #columns: Columns | null = null
  #above: RowKind = 'nothing'

  constructor(private readonly isKnown: (exerciseName: string) => boolean) {}

  read({ name, rows }: PlanSheet): void {
    this.#columns = null
    this.#above = 'nothing'
    this.#sheetHeading = readHeading(name) ?? NAMELESS
    this.#begin(this.#sheetHeading)
    for (const row of rows) {
      if (this.#isOver) return
      this.#above = this.#readRow(row)
    }
  }

  #readRow(cells: readonly string[]): RowKind {
    const filled = cells.filter(Boolean)
    if (filled.length === 0) return this.#endBlock()
    if (TOTAL.test(filled[0] ?? '')) return 'nothing'
    const header = readHeader(cells)
    if (header) return this.#startTable(cells, header)

    const dayAt = this.#columns?.findIndex((column) => column?.role === 'day') ?? -1
    const day = readHeading(nameDate(cells[dayAt] ?? ''))
    if (day?.name && day.name !== this.#heading.name) this.#open(day)

    const exercise = readExercise(this.#continueName(cells), this.#columns)
    if (exercise && this.#isExercise(exercise)) return this.#add(exercise)

    const heading = readHeading(nameDate(filled.join(' ')))
    // Other words right below an exercise are a remark.
    const isSure = heading?.dayKey || heading?.isMuscles || this.#above !== 'exercise'
    if (heading && isSure) this.#open(heading)
    return 'heading'
  }

  /** Repeats the name of a merged cell, which covers several rows. */
  #continueName(cells: readonly string[]): readonly string[] {
    const nameAt = this.#columns?.findIndex((column) => column?.role === 'name') ?? -1
    const former = this.#day?.exercises.at(-1)
    const isContinued = this.#above === 'exercise' && cells[nameAt] === ''
    return isContinued && former ? cells.with(nameAt, former.name) : cells
  }

  /** Without column headers, a row with nothing but a time may be something else, such as a lunch break. */
  #isExercise(exercise: RecognisedExercise): boolean {
    if (this.#columns ? exercise.isPlanned : exercise.work.sets !== undefined) return true
    return this.isKnown(exercise.name) || (hasWork(exercise) && isTimed(exercise.name))
  }

  #add(exercise: RecognisedExercise): RowKind {
    if (this.#isOver) return 'nothing'
    this.#day ??= { ...this.#heading, exercises: [] }
    if (this.#day.exercises.length === 0) this.days.push(this.#day)
    this.#day.exercises.push(exercise)
    return 'exercise'
  }

  /** A heading above an empty row is the table's title, unless it names a day. */
  #endBlock(): RowKind {
    if (this.#above === 'heading' && !this.#day && !this.#heading.dayKey) {
      this.#heading = this.#sheetHeading
    }
    return 'nothing'
  }

  #startTable(cells: readonly string[], header: Columns): RowKind {
    if (this.#above === 'header' && this.#columns) {
      this.#columns = mergeHeaders(this.#columns, header)
      return 'header'
    }
    if (this.#day) this.#open(NAMELESS)
    this.#columns = header
    if (header.some((column) => column?.role === 'name')) return 'header'
    // "День 1 | Подходы | Повторы": the day's name stands where the exercises are.
    const nameAt = Math.max(0, header.findIndex(Boolean) - 1)
    this.#columns = header.with(nameAt, { role: 'name', unit: '' })
    const heading = readHeading(cells[nameAt] ?? '')
    if (heading?.name) this.#open(heading)
    return 'header'
  }

  /** If days have names, other headings divide a day instead of starting a new one. */
  #open(heading: Heading): void {
    if (heading.dayKey || !this.#heading.dayKey) this.#begin(heading)
  }

  #begin(heading: Heading): void {
    const isOtherWeek = this.#week !== null && (heading.week ?? this.#week) !== this.#week
    const isBack = this.days.some(({ dayKey }) => dayKey !== null && dayKey === heading.dayKey)
    this.#isOver ||= isOtherWeek || isBack
    this.#week ??= heading.week
    this.#heading = heading
    this.#day = null
  }
}
