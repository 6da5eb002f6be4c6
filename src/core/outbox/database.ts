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
// Nothing can let go of a database that is just being created: that is over before anybody can leave.
outbox.open().catch(() => undefined) // whoever needs it tries again

async function attempt<Result>(read: (ops: ReadableOps) => Promise<Result>): Promise<Result> {
  const connection = outbox.open()
  try {
    const transaction = (await connection).transaction('ops')
    const answer = read(transaction.store)
    transaction.commit() // it ends also when the page is put aside before the answer
    return await answer
  } catch (error) {
    outbox.drop(connection)
    throw error
  }
}

/**
 * Asks once for all that is to be read. Browsers lose connections, mostly while a page sleeps: reading is
 * tried again on a new one.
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
