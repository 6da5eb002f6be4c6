import { experimental_createQueryPersister } from '@tanstack/query-persist-client-core'
import {
  hashKey,
  notifyManager,
  QueryClient,
  type Query,
  type QueryFunction,
  type QueryFunctionContext,
  type QueryKey,
} from '@tanstack/vue-query'

import { getIdentitySignal } from './identityChange'
import { del, entries, get, keys, set } from './keyValues'
import { withTimeout } from './timeout'

/** What the main screens show; everything else is fetched anew after a reload. */
const PERSISTED_ROOTS: readonly unknown[] = [
  'my',
  'clients',
  'client-drafts',
  'workouts',
  'programs',
  'workout-launch',
  'self-training',
  'dashboard',
  'exercise-catalog',
  'athletes',
  'effective-previous-result',
  'pose-templates',
  'onboarding',
  'demo',
]

/** Change so seldom that what is stored may pass for fresh, as long as it is young enough. */
const LASTING_ROOTS: readonly unknown[] = ['exercise-catalog', 'athletes']

/** Other pages can keep a database busy. What comes later than this is still shown until there is news. */
const PATIENCE = 500

const WEEK = 7 * 24 * 60 * 60 * 1000
const PREFIX = 'palvano-query'

const ignore = (): undefined => undefined

/** Storing never fails a query: without it, data is merely not there after a reload. */
export const storage = {
  getItem: (key: string) => get<string>(key).catch(ignore),
  setItem: (key: string, value: string) => set(key, value).catch(ignore),
  removeItem: (key: string) => del(key).catch(ignore),
  entries: () => entries<string>().catch(() => []),
  keys: () => keys().catch(() => []),
}

const openStored = (prefix: string) =>
  experimental_createQueryPersister({ storage, prefix, maxAge: WEEK })

let getScope: () => string | null = () => null

/** The confirmed authorization scope owns what is stored; without one nothing is read or written. */
export function setStorageScope(getCurrent: () => string | null): void {
  getScope = getCurrent
}

export function getPrefixOfScope(): string | undefined {
  const scope = getScope()
  return scope
    ? `${PREFIX}-authorization-scope-v2:${encodeURIComponent(scope)}:${PREFIX}`
    : undefined
}

/** What the scope of now has stored: a write that ends later still goes to that same scope. */
function openStoredOfScope() {
  const prefix = getPrefixOfScope()
  return prefix === undefined ? undefined : openStored(prefix)
}

/** What was stored counts as an answer once its age is known, which is a moment later. */
export const isUnanswered = ({ state }: Query): boolean => state.dataUpdatedAt === 0

const openStoredFor = ({ queryKey }: Query) =>
  PERSISTED_ROOTS.includes(queryKey[0]) ? openStoredOfScope() : undefined

/** The answer that the device has, with its age. */
export const findStored = (query: Query): Promise<Query['state'] | undefined> =>
  new Promise((resolve) => {
    const finding = openStoredFor(query)?.retrieveQuery(query.queryHash, ({ state }) =>
      resolve(state),
    )
    void Promise.resolve(finding).then((data) => data === undefined && resolve(undefined))
  })

/** When the question was put to which an answer is about to come. */
const askedAt = new WeakMap<Query, number>()

/** An answer tells of nothing that came after its question, however late it arrives. */
export function dateAnswer(query: Query): void {
  const dataUpdatedAt = askedAt.get(query)
  if (dataUpdatedAt !== undefined) query.setState({ dataUpdatedAt })
}

/** The cache takes every answer for a fresh one. Whoever shows one that is not asks again. */
function correct(query: Query, state: Partial<Query['state']>): void {
  query.setState(state)
  if (query.isStale()) query.fetch().catch(ignore) // the query keeps its own error
}

/** What the device has, while the service is asked or after that has failed. */
export function showStored(query: Query, { data, dataUpdatedAt }: Query['state']): void {
  const { error, status, isInvalidated } = query.state
  query.setData(data, { updatedAt: dataUpdatedAt, manual: true })
  query.setState({ error, isInvalidated, ...(error && { status }) })
}

/**
 * Runs a query for the identity that asked. One without an answer starts with what is stored, and then
 * asks the service: other devices and other people write too.
 */
export async function runQuery<Data, Key extends QueryKey>(
  queryFunction: QueryFunction<Data, Key>,
  context: QueryFunctionContext<Key>,
  query: Query,
): Promise<Data> {
  const identity = getIdentitySignal()
  const stored = openStoredFor(query)
  if (stored && isUnanswered(query)) {
    askedAt.set(query, 0)
    let isLate = false
    const finding = stored.retrieveQuery<Data>(query.queryHash, ({ state }) => {
      if (identity.aborted) return
      if (isLate) return isUnanswered(query) ? showStored(query, state) : undefined
      const { dataUpdatedAt, errorUpdatedAt } = state
      const isInvalidated = state.isInvalidated || !LASTING_ROOTS.includes(query.queryKey[0])
      correct(query, { dataUpdatedAt, errorUpdatedAt, isInvalidated })
    })
    const data = await withTimeout(finding, PATIENCE, 'The device is slow').catch(ignore)
    isLate = data === undefined
    identity.throwIfAborted()
    if (data !== undefined) return data
  }
  // From now on this tells of writes that come before the answer.
  if (query.state.isInvalidated) query.setState({ isInvalidated: false })
  askedAt.set(query, Date.now())
  let data: Data
  try {
    data = await queryFunction(context)
  } finally {
    identity.throwIfAborted()
  }
  // They cancel only what a screen waits for that has an answer already.
  if (query.state.isInvalidated) {
    notifyManager.schedule(() => correct(query, { isInvalidated: true }))
  }
  if (stored) notifyManager.schedule(() => void stored.persistQuery(query))
  return data
}

/** A query that waits for the connection has not run, so it could not find what is stored. */
export async function restorePausedQuery(query: Query): Promise<void> {
  const identity = getIdentitySignal()
  const isWaiting = () => query.state.fetchStatus === 'paused' && isUnanswered(query)
  if (!isWaiting()) return
  await openStoredFor(query)?.retrieveQuery(query.queryHash, ({ state }) => {
    if (!identity.aborted && isWaiting()) showStored(query, state)
  })
}

/** Keeps the query as it is in the cache now. */
export async function persistQuery(query: Query): Promise<void> {
  if (!isUnanswered(query)) await openStoredFor(query)?.persistQuery(query)
}

/** Keeps data that was changed in the cache by hand, so that the change survives a reload. */
export async function persistQueryByKey(
  queryKey: QueryKey,
  queryClient: QueryClient,
): Promise<void> {
  const query = queryClient.getQueryCache().find({ queryKey })
  if (query) await persistQuery(query)
}

type ChangeState<Data> = (state: { data: Data; isInvalidated: boolean }) => void

async function rewrite<Data>(key: string, change: ChangeState<Data>): Promise<void> {
  const stored = await storage.getItem(key)
  if (!stored) return
  try {
    const answer = JSON.parse(stored)
    change(answer.state)
    await storage.setItem(key, JSON.stringify(answer))
  } catch {
    await storage.removeItem(key) // damaged, it is of no use to anybody
  }
}

/** Changes answers that are on the device only, where the query client does not reach them. */
export async function changeStored<Data>(
  queryClient: QueryClient,
  queryKeys: readonly QueryKey[],
  change: ChangeState<Data>,
): Promise<void> {
  const prefix = getPrefixOfScope()
  if (prefix === undefined) return
  /** A query that has its answer keeps it here by itself. */
  const isOnlyStored = (queryHash: string) => {
    const query = queryClient.getQueryCache().get(queryHash)
    return !query || isUnanswered(query)
  }
  const beginnings = queryKeys.map((queryKey) => `${prefix}-${hashKey(queryKey).slice(0, -1)}`)
  const isMeant = (key: string) =>
    beginnings.some((begin) => key.startsWith(`${begin},`) || key === `${begin}]`) &&
    isOnlyStored(key.slice(prefix.length + 1))
  await Promise.all((await storage.keys()).filter(isMeant).map((key) => rewrite(key, change)))
}

/** What a write makes stale may be on the device only, where it must not pass for fresh either. */
export const invalidateStored = (
  queryClient: QueryClient,
  queryKeys: readonly QueryKey[],
): Promise<void> =>
  changeStored(queryClient, queryKeys, (state) => {
    state.isInvalidated = true
  })

export interface KnownAnswer<Data> {
  data: Data
  updatedAt: number
}

/** The newest stored answer whose key begins with the given one, of whichever day it is. */
export async function findStoredAnswer<Data>(
  queryKey: QueryKey,
): Promise<KnownAnswer<Data> | null> {
  const shelf = new QueryClient()
  await openStoredOfScope()?.restoreQueries(shelf, { queryKey })
  const answers = shelf.getQueriesData<Data>({ queryKey }).flatMap(([key, data]) => {
    const updatedAt = shelf.getQueryState(key)?.dataUpdatedAt ?? 0
    return data === undefined ? [] : [{ data, updatedAt }]
  })
  shelf.clear()
  return answers.sort((a, b) => b.updatedAt - a.updatedAt)[0] ?? null
}

/** Removes what is too old to be shown, of every scope that ever signed in on this device. */
export const sweepStoredQueries = (): Promise<void> => openStored(PREFIX).persisterGc()

/** Asks the browser not to evict this origin's data when space runs low. */
export async function requestPersistentStorage(): Promise<boolean> {
  try {
    return (await navigator.storage?.persist?.()) ?? false
  } catch {
    return false
  }
}
