import {
  openDB,
  type DBSchema,
  type IDBPDatabase,
  type IDBPObjectStore,
  type IDBPTransaction,
} from 'idb'

import { queueChange } from './changes'
import type { OutboxOp } from './types'

interface OutboxSchema extends DBSchema {
  ops: {
    key: string
    value: OutboxOp
    indexes: { 'by-dedupe': string; 'by-identity': string }
  }
}

type Connection = Promise<IDBPDatabase<OutboxSchema>>
type ReadableOps = IDBPObjectStore<OutboxSchema, ['ops'], 'ops', 'readonly'>
type WritableOps = IDBPObjectStore<OutboxSchema, ['ops'], 'ops', 'readwrite'>

/** The page's one connection, open or about to be. */
let kept: Connection | null = null

function connect(): Connection {
  if (kept) return kept
  const opened: Connection = openDB<OutboxSchema>('palvano-outbox', 1, {
    upgrade(database, oldVersion) {
      if (oldVersion >= 1) return
      const ops = database.createObjectStore('ops', { keyPath: 'opId' })
      ops.createIndex('by-dedupe', 'dedupeKey')
      ops.createIndex('by-identity', 'identityId')
    },
    blocking: () => drop(opened),
    terminated: () => drop(opened),
  })
  kept = opened
  opened.catch(() => drop(opened))
  return opened
}

/** The next operation opens a new connection. */
function drop(connection: Connection): void {
  if (kept === connection) kept = null
  connection.then(
    (database) => database.close(),
    () => undefined, // it was never open
  )
}

async function attempt<Result>(read: (ops: ReadableOps) => Promise<Result>): Promise<Result> {
  const connection = connect()
  try {
    return await read((await connection).transaction('ops').store)
  } catch (error) {
    drop(connection)
    throw error
  }
}

/** Browsers lose connections, mostly while a page sleeps: reading is tried again on a new one. */
export async function readOps<Result>(
  name: string,
  read: (ops: ReadableOps) => Promise<Result>,
): Promise<Result> {
  try {
    return await attempt(read)
  } catch (firstError) {
    try {
      return await attempt(read)
    } catch (error) {
      console.error(`[outbox] ${name} failed after reconnect`, firstError, error)
      throw error
    }
  }
}

async function begin(
  connection: Connection,
): Promise<IDBPTransaction<OutboxSchema, ['ops'], 'readwrite'>> {
  // The disk has to have what the user typed, also when the battery ends a moment later.
  return (await connection).transaction('ops', 'readwrite', { durability: 'strict' })
}

/**
 * One transaction, so that nothing changes between what it reads and what it writes. It runs once;
 * only a connection that is found lost before anything has happened is replaced first.
 */
export async function changeOps<Result>(
  name: string,
  change: (ops: WritableOps) => Promise<Result>,
): Promise<Result> {
  let connection = connect()
  try {
    const transaction = await begin(connection).catch(() => {
      drop(connection)
      connection = connect()
      return begin(connection)
    })
    const [result] = await Promise.all([change(transaction.store), transaction.done])
    queueChange.send(null)
    return result
  } catch (error) {
    drop(connection)
    console.error(`[outbox] ${name} failed`, error)
    throw error
  }
}
