/*
 * Keeps query answers in IndexedDB, in layers: plain access to the device, a view that puts the
 * authorization scope before each key, and a reader and writer that turn a query's state into JSON
 * and back. The last layer accepts either storage, and only the scoped view separates people.
 * Storage errors end there as a missing answer.
 */
import type { Query, QueryState } from '@tanstack/vue-query'
import { del, entries, get, set } from 'idb-keyval'

import { isRecord } from './isRecord'

export interface QueryStorage {
  getItem: (key: string) => Promise<string | undefined>
  setItem: (key: string, value: string) => Promise<void>
  removeItem: (key: string) => Promise<void>
  entries: () => Promise<[key: string, value: string][]>
}

/**
 * Milliseconds. An answer exactly seven days old is still used; one a millisecond older is not.
 */
const MAX_AGE = 7 * 24 * 60 * 60 * 1000

export const deviceStorage: QueryStorage = {
  getItem: (key) => get(key),
  setItem: (key, value) => set(key, value),
  removeItem: (key) => del(key),
  entries: () => entries(),
}

/**
 * Encoding turns ":" into "%3A", so the last colon surely ends the scope: the prefix for `a` can't
 * be the beginning of the one for `a:b`.
 */
const scopedPersistPrefix = (scope: string): string =>
  `palvano-query-authorization-scope-v2:${encodeURIComponent(scope)}:`

/** A view of the storage in which one authorization scope sees nothing but its own entries. */
export function createScopedQueryStorage(
  getScope: () => string | null | undefined,
  storage: QueryStorage,
): QueryStorage {
  const inScope = async <Result>(
    work: (prefix: string) => Promise<Result>,
    otherwise: Result,
  ): Promise<Result> => {
    // Read once, before the work starts, so an operation keeps its prefix when another person
    // signs in meanwhile. An empty scope counts as none.
    const scope = getScope()
    return scope ? work(scopedPersistPrefix(scope)) : otherwise
  }
  return {
    getItem: (key) => inScope((prefix) => storage.getItem(prefix + key), undefined),
    setItem: (key, value) => inScope((prefix) => storage.setItem(prefix + key, value), undefined),
    removeItem: (key) => inScope((prefix) => storage.removeItem(prefix + key), undefined),
    entries: () =>
      inScope(async (prefix) => {
        // Loads the entries of all scopes, then drops the foreign ones and cuts off the prefix, so
        // that the returned keys fit `getItem`.
        const all = await storage.entries()
        return all
          .filter(([key]) => key.startsWith(prefix))
          .map(([key, value]) => [key.slice(prefix.length), value])
      }, []),
  }
}

/**
 * Throws for text that isn't JSON, which `read` catches. An entry of another form, without data or
 * too old gives undefined.
 */
function parseState(text: string): QueryState | undefined {
  const entry: unknown = JSON.parse(text)
  if (!isRecord(entry) || entry.buster !== '' || !isRecord(entry.state)) return undefined
  const { data, dataUpdatedAt } = entry.state
  if (data === undefined || typeof dataUpdatedAt !== 'number') return undefined
  const isExpired = Date.now() - dataUpdatedAt > MAX_AGE
  return isExpired ? undefined : (entry.state as unknown as QueryState)
}

export interface StoredQueries {
  read: (queryHash: string) => Promise<QueryState | undefined>
  write: (query: Query) => Promise<void>
}

/** Storing never fails a query: without it, data is merely not there after a reload. */
export function createStoredQueries(storage: QueryStorage): StoredQueries {
  const keyOf = (queryHash: string): string => `palvano-query-${queryHash}`

  async function read(queryHash: string): Promise<QueryState | undefined> {
    try {
      const text = await storage.getItem(keyOf(queryHash))
      if (text === undefined) return undefined
      const state = parseState(text)
      if (state) return state
    } catch {
      // an entry that can't be read is of no more use than an old one
    }
    // Reached after an error or a refused entry, but not when there was none. A failed removal
    // changes nothing for the caller.
    await storage.removeItem(keyOf(queryHash)).catch(() => undefined)
    return undefined
  }

  async function write({ queryKey, queryHash, state }: Query): Promise<void> {
    // JSON leaves out undefined, so `parseState` would refuse such an entry. Returning here also
    // keeps an earlier stored answer.
    if (state.data === undefined) return
    const entry = JSON.stringify({ state, queryKey, queryHash, buster: '' })
    await storage.setItem(keyOf(queryHash), entry).catch(() => undefined)
  }

  return { read, write }
}
