import type { DBSchema, IDBPObjectStore } from 'idb'

import { Connection } from '../connection'
import { repeatAfterReturn } from '../visit'
import { queueChange } from './changes'
import type { OutboxOp } from './types'

interface OutboxSchema extends DBSchema {
  ops: {
    key: string
    value: OutboxOp
    indexes: { 'by-dedupe': string; 'by-identity': string }
  }
}

type ReadableOps = IDBPObjectStore<OutboxSchema, ['ops'], 'ops', 'readonly'>
type WritableOps = IDBPObjectStore<OutboxSchema, ['ops'], 'ops', 'readwrite'>

const outbox = new Connection<OutboxSchema>('palvano-outbox', (database) => {
  const ops = database.createObjectStore('ops', { keyPath: 'opId' })
  ops.createIndex('by-dedupe', 'dedupeKey')
  ops.createIndex('by-identity', 'identityId')
})
// Opened at once: a database that is still being created when the page is left would block the next page.
outbox.open().catch(() => undefined) // the next access tries again

async function attempt<Result>(read: (ops: ReadableOps) => Promise<Result>): Promise<Result> {
  const connection = outbox.open()
  try {
    const transaction = (await connection).transaction('ops')
    const answer = read(transaction.store)
    transaction.commit() // ends the transaction even if the page is frozen before the answer
    return await answer
  } catch (error) {
    outbox.drop(connection)
    throw error
  }
}

/**
 * `read` must make all its requests at once: the transaction is committed right after. A second try uses a
 * new connection, since browsers close connections of sleeping pages.
 */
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

async function begin(connection: ReturnType<typeof outbox.open>) {
  // `strict` waits for the disk, so that typed results survive a power failure.
  return (await connection).transaction('ops', 'readwrite', { durability: 'strict' })
}

/**
 * Reads and writes in one transaction. Not repeated after a failure, since `change` may have had effects;
 * only a connection that is found closed at the start is replaced.
 */
export async function changeOps<Result>(
  name: string,
  change: (ops: WritableOps) => Promise<Result>,
): Promise<Result> {
  let connection = outbox.open()
  try {
    const result = await repeatAfterReturn(async (hold) => {
      const transaction = await begin(connection).catch(() => {
        outbox.drop(connection)
        connection = outbox.open()
        return begin(connection)
      })
      hold(transaction)
      const [result] = await Promise.all([change(transaction.store), transaction.done])
      return result
    })
    queueChange.send(null)
    return result
  } catch (error) {
    outbox.drop(connection)
    console.error(`[outbox] ${name} failed`, error)
    throw error
  }
}
