import type { Database } from 'libsql'

import { StoredRows, type Change, type Row, type Seed } from './storedRows'

export type { Row }

const tables = new Map<string, Table<Row>>()
let uncommitted: { change: Change; before: Row | undefined }[] = []
let afterwards: (() => void)[] = []

/** Runs the work after the commit, for example a notification whose receiver reads the changed data. */
export function afterCommit(work: () => void): void {
  afterwards.push(work)
}

function forgetUncommitted(): void {
  uncommitted = []
  afterwards = []
}

/**
 * Rows of one kind, in the order in which they came. Rows are values: what `get` and `all` return
 * is never changed in place, only replaced through `put` and `update`.
 */
export class Table<T extends Row> {
  readonly rows = new Map<string, T>()
  /** Whether any row was written since the seeding, even if that was rolled back. */
  isTouched = false

  constructor(readonly name: string) {}

  get(id: string): T | undefined {
    return this.rows.get(id)
  }

  all(): T[] {
    return [...this.rows.values()]
  }

  filter(matches: (row: T) => boolean): T[] {
    return this.all().filter(matches)
  }

  find(matches: (row: T) => boolean): T | undefined {
    for (const row of this.rows.values()) if (matches(row)) return row
    return undefined
  }

  put(row: T): T {
    this.#change(row.id, row)
    return row
  }

  update(id: string, changes: Partial<Omit<T, 'id'>>): T {
    const row = this.rows.get(id)
    if (!row) throw new Error(`${this.name} has no row ${id}`)
    return this.put({ ...row, ...changes })
  }

  remove(id: string): void {
    if (this.rows.has(id)) this.#change(id, null)
  }

  #change(id: string, row: T | null): void {
    uncommitted.push({ change: [this.name, id, row], before: this.rows.get(id) })
    if (row) this.rows.set(id, row)
    else this.rows.delete(id)
    this.isTouched = true
  }
}

/** Declares a table; call it once for each name, at module level. */
export function table<T extends Row>(name: string): Table<T> {
  if (tables.has(name)) throw new Error(`Table ${name} is declared twice`)
  const created = new Table<T>(name)
  tables.set(name, created as unknown as Table<Row>)
  return created
}

function apply([name, id, row]: Change): void {
  const rows = tables.get(name)?.rows
  if (row) rows?.set(id, row)
  else rows?.delete(id)
}

export interface Seeds {
  today: () => string
  seed: () => void
  /** Adds the records of the days between `since` and `today`. */
  goOn: (since: string, today: string) => void
}

interface TableSeed extends Seed {
  table: Table<Row>
}

/** Keeps all tables in the database: a commit is written there before the request is answered. */
export class Store {
  readonly #stored: StoredRows
  #changed = false
  /** The last day with seeded records. */
  #seededOn = ''
  #made: { day: string; seeds: TableSeed[] } = { day: '', seeds: [] }
  #areSeedsStored = false
  #lastTransaction: Promise<void> = Promise.resolve()

  constructor(
    database: Database,
    private readonly seeds: Seeds,
  ) {
    this.#stored = new StoredRows(database)
    this.#load()
  }

  #load(): void {
    const day = this.#stored.readDay()
    if (day === undefined) return this.reset()
    for (const change of this.#stored.read()) apply(change)
    this.#seededOn = day
    this.#changed = true
    this.#areSeedsStored = true
  }

  /** On a new day, unchanged seeds are created anew; changed data get the records of the passed days. */
  keepUpWithTime(): void {
    const today = this.seeds.today()
    if (this.#seededOn === today) return
    if (!this.#changed) return this.reset()
    if (this.#seededOn > today) return
    const since = this.#seededOn
    this.#seededOn = today
    try {
      this.seeds.goOn(since, today)
      this.#save()
      forgetUncommitted()
    } catch (error) {
      this.rollback() // keeps the existing data without the new records
      console.error('The seeds could not go on', error)
    }
  }

  /** Restores the seeds. They are created once a day and reused, since rows are never changed in place. */
  reset(): void {
    const today = this.seeds.today()
    if (this.#made.day === today) this.#putBack(this.#made.seeds)
    else this.#seed(today)
    for (const table of tables.values()) table.isTouched = false
    this.#changed = false
    this.#seededOn = today
    forgetUncommitted()
  }

  #putBack(seeds: TableSeed[]): void {
    const touched = seeds.filter(({ table }) => table.isTouched)
    if (this.#changed) {
      const changed = touched.filter(({ table, row }) => table.rows.get(row.id) !== row)
      this.#stored.undoChanges(seeds.length, changed)
    }
    for (const table of tables.values()) if (table.isTouched) table.rows.clear()
    for (const { table, row } of touched) table.rows.set(row.id, row)
  }

  #seed(day: string): void {
    if (this.#changed) this.#stored.forgetDay()
    for (const { rows } of tables.values()) rows.clear()
    this.seeds.seed()
    const seeds: TableSeed[] = []
    for (const table of tables.values()) {
      for (const row of table.rows.values()) seeds.push({ table, row, position: seeds.length + 1 })
    }
    this.#made = { day, seeds }
    this.#areSeedsStored = false
  }

  /** Runs transactions one after the other. Commits if `work` resolves to true, else rolls back. */
  async transaction(work: () => Promise<boolean>): Promise<void> {
    const previous = this.#lastTransaction
    let finish = () => {}
    this.#lastTransaction = new Promise((resolve) => {
      finish = resolve
    })
    await previous
    try {
      if (await work()) this.commit()
    } finally {
      this.rollback()
      finish()
    }
  }

  commit(): void {
    if (uncommitted.length === 0) return
    this.#save()
    const tellOthers = afterwards
    forgetUncommitted()
    for (const tell of tellOthers) tell()
  }

  rollback(): void {
    for (const { change, before } of uncommitted.toReversed()) {
      apply([change[0], change[1], before ?? null])
    }
    forgetUncommitted()
  }

  #save(): void {
    const changes = uncommitted.map(({ change }) => change)
    if (this.#areSeedsStored) this.#stored.save(changes, this.#seededOn)
    else this.#stored.saveAll(this.#made.seeds, changes, this.#seededOn) // the first change
    this.#areSeedsStored = true
    this.#changed = true
  }
}
