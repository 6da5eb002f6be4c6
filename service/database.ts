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

/** Opens the database exclusively: other processes can't use it meanwhile. */
export function openDatabase(folder: string): Database.Database {
  const database = new Database(join(folder, 'palvano.db'))
  database.pragma('locking_mode = EXCLUSIVE')
  database.pragma('journal_mode = WAL')
  // Commits survive a crash of the process, but not always a power failure, and don't wait for the disk.
  database.pragma('synchronous = NORMAL')
  database.exec(TABLES)
  return database
}

/** Runs the work in one database transaction. */
export function writeTogether(database: Database.Database, work: () => void): void {
  database.exec('BEGIN')
  try {
    work()
    database.exec('COMMIT')
  } catch (error) {
    if (database.inTransaction) database.exec('ROLLBACK') // a full disk ends the transaction by itself
    throw error
  }
}
