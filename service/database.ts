import { join } from 'node:path'

import Database from 'libsql'

const TABLES = `
  CREATE TABLE IF NOT EXISTS rows (
    position INTEGER PRIMARY KEY AUTOINCREMENT,
    tableName TEXT NOT NULL,
    id TEXT NOT NULL,
    content TEXT NOT NULL,
    UNIQUE (tableName, id)
  );
  CREATE TABLE IF NOT EXISTS seeding (id INTEGER PRIMARY KEY CHECK (id = 1), day TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS sessions (
    model TEXT NOT NULL,
    id TEXT NOT NULL,
    grantId TEXT,
    payload TEXT NOT NULL,
    expiresAt INTEGER NOT NULL,
    PRIMARY KEY (model, id)
  );`

/** All that outlives the process but files. No other process can open it meanwhile. */
export function openDatabase(folder: string): Database.Database {
  const database = new Database(join(folder, 'palvano.db'))
  database.pragma('locking_mode = EXCLUSIVE')
  database.pragma('journal_mode = WAL')
  // A commit outlives the process at once; waiting for the disk each time would only help a machine that fails.
  database.pragma('synchronous = NORMAL')
  database.exec(TABLES)
  return database
}

/** Writes all that the work does, or nothing. */
export function writeTogether(database: Database.Database, work: () => void): void {
  database.exec('BEGIN')
  try {
    work()
    database.exec('COMMIT')
  } catch (error) {
    if (database.inTransaction) database.exec('ROLLBACK') // a full disk has ended it already
    throw error
  }
}
