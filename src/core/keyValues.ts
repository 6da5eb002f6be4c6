import { openDB, type DBSchema, type IDBPDatabase, type IDBPObjectStore } from 'idb'

interface KeyValues extends DBSchema {
  keyval: { key: string; value: unknown }
}

type Mode = 'readonly' | 'readwrite'
type Values<In extends Mode> = IDBPObjectStore<KeyValues, ['keyval'], 'keyval', In>

let opening: Promise<IDBPDatabase<KeyValues>> | undefined

/** The connection stays open, since writes on leaving the page have no time to open a database. */
export async function openKeyValues(): Promise<IDBPDatabase<KeyValues>> {
  opening ??= openDB<KeyValues>('keyval-store', 1, {
    upgrade: (database) => void database.createObjectStore('keyval'),
    terminated: () => (opening = undefined),
  })
  try {
    return await opening
  } catch (error) {
    opening = undefined
    throw error
  }
}

/**
 * Commits explicitly: Safari freezes a page that is left, and open transactions would then block the next
 * page. A committed transaction finishes without the page.
 */
async function inOneStep<In extends Mode, Answer>(
  mode: In,
  ask: (values: Values<In>) => Promise<Answer>,
): Promise<Answer> {
  const transaction = (await openKeyValues()).transaction('keyval', mode)
  const answer = ask(transaction.store)
  transaction.commit()
  const [result] = await Promise.all([answer, transaction.done])
  return result
}

export const getMany = <Value>(keys: string[]): Promise<(Value | undefined)[]> =>
  inOneStep('readonly', (values) =>
    Promise.all(keys.map((key) => values.get(key) as Promise<Value | undefined>)),
  )

export async function get<Value>(key: string): Promise<Value | undefined> {
  const [value] = await getMany<Value>([key])
  return value
}

/** Stores all entries, or none if there isn't enough space. */
export async function setMany(entries: [key: string, value: unknown][]): Promise<void> {
  await inOneStep('readwrite', (values) =>
    Promise.all(entries.map(([key, value]) => values.put(value, key))),
  )
}

export const set = (key: string, value: unknown): Promise<void> => setMany([[key, value]])

export async function delMany(keys: string[]): Promise<void> {
  await inOneStep('readwrite', (values) => Promise.all(keys.map((key) => values.delete(key))))
}

export const del = (key: string): Promise<void> => delMany([key])

export const keys = (): Promise<string[]> => inOneStep('readonly', (values) => values.getAllKeys())
