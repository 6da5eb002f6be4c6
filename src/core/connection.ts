import { openDB, type DBSchema, type IDBPDatabase } from 'idb'

import { repeatAfterReturn } from './visit'

type Opening<Schema extends DBSchema> = Promise<IDBPDatabase<Schema>>

/** The page's one connection to a database of its own, open or about to be. */
export class Connection<Schema extends DBSchema> {
  #kept: Opening<Schema> | null = null

  constructor(
    private readonly name: string,
    private readonly create: (database: IDBPDatabase<Schema>) => void,
  ) {
    // A page that is put aside could not make way for a later version.
    window.addEventListener('pagehide', () => this.#kept && this.drop(this.#kept))
  }

  open(): Opening<Schema> {
    if (this.#kept) return this.#kept
    const opened = repeatAfterReturn((hold) =>
      openDB<Schema>(this.name, 1, {
        upgrade: (database, _from, _to, transaction) => {
          transaction.done.catch(() => undefined) // the opening fails with it
          hold(transaction)
          this.create(database)
        },
        blocking: () => this.drop(opened),
        terminated: () => this.drop(opened),
      }),
    )
    this.#kept = opened
    opened.catch(() => this.drop(opened))
    return opened
  }

  /** The next access opens a new one. */
  drop(connection: Opening<Schema>): void {
    if (this.#kept === connection) this.#kept = null
    connection.then(
      (database) => database.close(),
      () => undefined, // it was never open
    )
  }
}
