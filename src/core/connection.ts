import { openDB, type DBSchema, type IDBPDatabase } from 'idb'

import { repeatAfterReturn } from './visit'

type Opening<Schema extends DBSchema> = Promise<IDBPDatabase<Schema>>

/** A page's single, shared connection to a database. */
export class Connection<Schema extends DBSchema> {
  #kept: Opening<Schema> | null = null

  constructor(
    private readonly name: string,
    private readonly create: (database: IDBPDatabase<Schema>) => void,
  ) {
    // A frozen page can't react to `versionchange`, and would block an upgrade by another tab.
    window.addEventListener('pagehide', () => this.#kept && this.drop(this.#kept))
  }

  open(): Opening<Schema> {
    if (this.#kept) return this.#kept
    const opened = repeatAfterReturn((hold) =>
      openDB<Schema>(this.name, 1, {
        upgrade: (database, _from, _to, transaction) => {
          transaction.done.catch(() => undefined) // `openDB` rejects with the same error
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

  /** Closes the connection; the next access opens a new one. */
  drop(connection: Opening<Schema>): void {
    if (this.#kept === connection) this.#kept = null
    connection.then(
      (database) => database.close(),
      () => undefined, // the opening failed, so there is nothing to close
    )
  }
}
