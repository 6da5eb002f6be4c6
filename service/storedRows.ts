import type { Database } from 'libsql'

import { writeTogether } from './database'

export interface Row {
  id: string
}

export type Change = [table: string, id: string, row: Row | null]

export interface Seed {
  table: { name: string }
  row: Row
  /** The position among the seeds, from 1. Later rows come after them. */
  position: number
}

/**
 * The rows of all tables in the database, in the order of their creation. Without a stored day they are
 * outdated: the next start ignores them and creates the seeds anew.
 */
export class StoredRows {
  readonly #put
  readonly #remove
  readonly #setDay

  constructor(private readonly database: Database) {
    this.#put = database.prepare(`
      INSERT INTO rows (position, tableName, id, content) VALUES (?, ?, ?, ?)
      ON CONFLICT (tableName, id) DO UPDATE SET content = excluded.content`)
    this.#remove = database.prepare('DELETE FROM rows WHERE tableName = ? AND id = ?')
    this.#setDay = database.prepare('INSERT OR REPLACE INTO seeding (id, day) VALUES (1, ?)')
  }

  /** The last day with seeded records; undefined if there are no rows or only outdated ones. */
  readDay(): string | undefined {
    const [row] = this.database.prepare('SELECT day FROM seeding').raw().all() as [string][]
    return row?.[0]
  }

  *read(): Iterable<Change> {
    const query = 'SELECT tableName, id, content FROM rows ORDER BY position'
    const rows = this.database.prepare(query).raw().iterate() as Iterable<[string, string, string]>
    for (const [table, id, content] of rows) yield [table, id, JSON.parse(content) as Row]
  }

  save(changes: Change[], day: string): void {
    writeTogether(this.database, () => this.#apply(changes, day))
  }

  /** Replaces all stored rows. */
  saveAll(seeds: Seed[], changes: Change[], day: string): void {
    writeTogether(this.database, () => {
      this.database.exec('DELETE FROM rows')
      this.#putSeeds(seeds)
      this.#apply(changes, day)
    })
  }

  /** Restores the seeds: deletes later rows, and rewrites those seeds that were changed. */
  undoChanges(seedCount: number, changedSeeds: Seed[]): void {
    writeTogether(this.database, () => {
      this.forgetDay()
      this.database.exec(`DELETE FROM rows WHERE position > ${seedCount}`)
      this.#putSeeds(changedSeeds)
    })
  }

  forgetDay(): void {
    this.database.exec('DELETE FROM seeding')
  }

  #putSeeds(seeds: Seed[]): void {
    for (const { table, row, position } of seeds) {
      this.#put.run(position, table.name, row.id, JSON.stringify(row))
    }
  }

  #apply(changes: Change[], day: string): void {
    for (const [table, id, row] of changes) {
      if (row) this.#put.run(null, table, id, JSON.stringify(row))
      else this.#remove.run(table, id)
    }
    this.#setDay.run(day)
  }
}
