import {
  appendFileSync,
  existsSync,
  mkdirSync,
  readFileSync,
  renameSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'

export interface Row {
  id: string
}

type Rows = Map<string, Row>

type Change = [table: string, id: string, row: Row | null]

interface Snapshot {
  seededOn: string
  changed: boolean
  tables: Record<string, Row[]>
}

const tables = new Map<string, Table<Row>>()
let uncommitted: { change: Change; before: Row | undefined }[] = []
let afterwards: (() => void)[] = []

/** For what others are told of a change: once it holds, so that they find it when they look. */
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
  /** Adds what happened from one day on until the other. */
  goOn: (since: string, today: string) => void
}

/**
 * Keeps all tables in a folder: a snapshot, and a journal with one line for each commit. A line is
 * written before the request is answered, so that a crash loses nothing that was answered.
 */
export class Store {
  readonly #snapshotFile: string
  readonly #journalFile: string
  #changed = false
  /** The day up to which the seeds tell what happened. */
  #seededOn = ''
  #made: { day: string; tables: Map<Rows, Rows> } | undefined
  #lastTransaction: Promise<void> = Promise.resolve()

  constructor(
    folder: string,
    private readonly seeds: Seeds,
  ) {
    mkdirSync(folder, { recursive: true })
    this.#snapshotFile = join(folder, 'data.json')
    this.#journalFile = join(folder, 'journal.ndjson')
    this.#load()
  }

  /** On a new day seeds that nobody has changed are made anew; else they go on from where they are. */
  keepUpWithTime(): void {
    const today = this.seeds.today()
    if (this.#seededOn === today) return
    if (!this.#changed) return this.reset()
    if (this.#seededOn > today) return
    try {
      this.seeds.goOn(this.#seededOn, today)
      forgetUncommitted()
    } catch (error) {
      this.rollback() // what people wrote counts more than what the seeds would add
      console.error('The seeds could not go on', error)
    }
    this.#seededOn = today
    this.#writeSnapshot()
  }

  /** Rows are values, so the seeds of a day are made once and put back as they were. */
  reset(): void {
    this.#changed = false
    this.#seededOn = this.seeds.today()
    if (this.#made?.day === this.#seededOn) {
      for (const [rows, seeds] of this.#made.tables) {
        rows.clear()
        for (const [id, row] of seeds) rows.set(id, row)
      }
      writeFileSync(this.#journalFile, '') // the snapshot beside it holds these very rows
    } else {
      for (const { rows } of tables.values()) rows.clear()
      this.seeds.seed()
      this.#writeSnapshot()
      const copies = [...tables.values()].map(({ rows }): [Rows, Rows] => [rows, new Map(rows)])
      this.#made = { day: this.#seededOn, tables: new Map(copies) }
    }
    forgetUncommitted()
  }

  /**
   * Runs one piece of work on the tables at a time, so that what is committed or taken back is its
   * own. The work tells whether its changes hold; a failure takes them back.
   */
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
    const line = JSON.stringify(uncommitted.map(({ change }) => change))
    appendFileSync(this.#journalFile, `${line}\n`)
    this.#changed = true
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

  #load(): void {
    if (!existsSync(this.#snapshotFile)) return this.reset()
    const snapshot = JSON.parse(readFileSync(this.#snapshotFile, 'utf8')) as Snapshot
    this.#seededOn = snapshot.seededOn
    this.#changed = snapshot.changed
    for (const [name, rows] of Object.entries(snapshot.tables)) {
      for (const row of rows) apply([name, row.id, row])
    }
    this.#replayJournal()
    if (!this.#changed) this.reset() // the seeds themselves may have changed with the program
  }

  #replayJournal(): void {
    const journal = existsSync(this.#journalFile) ? readFileSync(this.#journalFile, 'utf8') : ''
    if (journal === '') return
    const lines = journal.split('\n')
    lines.pop() // what follows the last line break was cut off by a crash before it was answered
    for (const line of lines) for (const change of JSON.parse(line) as Change[]) apply(change)
    if (lines.length > 0) this.#changed = true
    this.#writeSnapshot()
  }

  #writeSnapshot(): void {
    const snapshot: Snapshot = {
      seededOn: this.#seededOn,
      changed: this.#changed,
      tables: Object.fromEntries([...tables].map(([name, { rows }]) => [name, [...rows.values()]])),
    }
    writeFileSync(`${this.#snapshotFile}.new`, JSON.stringify(snapshot))
    renameSync(`${this.#snapshotFile}.new`, this.#snapshotFile)
    writeFileSync(this.#journalFile, '')
  }
}
