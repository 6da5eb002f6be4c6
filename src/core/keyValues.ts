import * as library from 'idb-keyval'

/** The library's own database: earlier versions have left answers and drafts there. */
export const openStore = library.createStore('keyval-store', 'keyval')

/**
 * Safari puts a page that is left aside as it is, and the next page waits for its open transactions. One
 * that is committed with its only request ends without the page.
 */
const inOneStep: library.UseStore = (mode, use) =>
  openStore(mode, (store) => {
    const result = use(store)
    store.transaction.commit()
    return result
  })

export const get = <Value>(key: string): Promise<Value | undefined> =>
  library.get<Value>(key, inOneStep)
export const getMany = <Value>(keys: string[]): Promise<(Value | undefined)[]> =>
  library.getMany<Value>(keys, inOneStep)
export const set = (key: string, value: unknown): Promise<void> =>
  library.set(key, value, inOneStep)
export const del = (key: string): Promise<void> => library.del(key, inOneStep)
export const delMany = (keys: string[]): Promise<void> => library.delMany(keys, inOneStep)
export const keys = (): Promise<string[]> => library.keys<string>(inOneStep)
export const entries = <Value>(): Promise<[string, Value][]> =>
  library.entries<string, Value>(inOneStep)
