import { experimental_createQueryPersister } from '@tanstack/query-persist-client-core'
import {
  hashKey,
  notifyManager,
  type Query,
  type QueryClient,
  type QueryFunction,
  type QueryFunctionContext,
  type QueryKey,
} from '@tanstack/vue-query'

import { getIdentitySignal } from './identityChange'
import { del, get, keys, set } from './keyValues'
import { doubtAnswer } from './outdated'
import { byRecord } from './storedLists'
import { withTimeout } from './timeout'

/**
 * Only answers for the main screens are stored; everything else is fetched again after a reload. After an
 * update, pages may begin with records up to a week old that lack new fields.
 */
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
  'safety',
]

/** Rarely changing data: stored answers count as fresh until their `staleTime` is over. */
const LASTING_ROOTS: readonly unknown[] = ['exercise-catalog', 'athletes']

/** Milliseconds to wait for the database, which other pages may block. Later results are still used. */
export const PATIENCE = 500

/** Milliseconds for which the device keeps answers, and what is shown together with them. */
export const KEPT_FOR = 7 * 24 * 60 * 60 * 1000
export const QUERIES_PREFIX = 'palvano-query'

const ignore = (): undefined => undefined

/** Ignores storage errors: a query must not fail because its answer can't be stored. */
export const storage = {
  getItem: (key: string) => get<string>(key).catch(ignore),
  setItem: (key: string, value: string) => set(key, value).catch(ignore),
  removeItem: (key: string) => del(key).catch(ignore),
  keys: () => keys().catch(() => []),
}

let getScope: () => string | null = () => null

/** Stored answers belong to the confirmed authorization scope. Without one nothing is read or written. */
export function setStorageScope(getCurrent: () => string | null): void {
  getScope = getCurrent
}

export function getPrefixOfScope(): string | undefined {
  const scope = getScope()
  return scope
    ? `${QUERIES_PREFIX}-authorization-scope-v2:${encodeURIComponent(scope)}:${QUERIES_PREFIX}`
    : undefined
}

/**
 * Whether the query has no answer yet. A restored one counts only after its age was set, a moment later.
 */
export const isUnanswered = ({ state }: Query): boolean => state.dataUpdatedAt === 0

/**
 * The current person's storage for the query. It stays the same when another person signs in during a
 * write.
 */
export function openStoredFor({ queryKey, queryHash, meta }: Query) {
  const prefix = getPrefixOfScope()
  if (prefix === undefined || !PERSISTED_ROOTS.includes(queryKey[0])) return undefined
  const form = meta?.longList && byRecord(`${prefix}-${queryHash}`, meta.longList)
  return experimental_createQueryPersister({ storage, prefix, maxAge: KEPT_FOR, ...form })
}

/** The time at which each running request was sent. */
const askedAt = new WeakMap<Query, number>()

/** Dates an answer by its request: a slow answer doesn't contain later changes. */
export function dateAnswer(query: Query): void {
  const dataUpdatedAt = askedAt.get(query)
  if (dataUpdatedAt !== undefined) query.setState({ dataUpdatedAt })
}

/** Whether the query's running request may bring an older answer than one sent at `time`. */
export const wasAskedBefore = (query: Query, time: number): boolean =>
  (askedAt.get(query) ?? 0) < time

/**
 * Sets the real age of a restored answer, which the cache takes for a new one, and refetches it if stale.
 */
function correct(query: Query, state: Partial<Query['state']>): void {
  query.setState(state)
  if (query.isStale()) query.fetch().catch(ignore) // the error is in the query's state
}

/** Shows a stored answer while the request is running or after it has failed. */
export function showStored(query: Query, { data, dataUpdatedAt }: Query['state']): void {
  const { error, status, isInvalidated } = query.state
  query.setData(data, { updatedAt: dataUpdatedAt, manual: true })
  query.setState({ error, isInvalidated, ...(error && { status }) })
  doubtAnswer(query)
}

/**
 * Runs a query for the identity that started it. Without an answer in memory it first shows the stored one,
 * and then asks the service, unless the data rarely change and are still fresh.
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
      doubtAnswer(query)
    })
    const data = await withTimeout(finding, PATIENCE, 'The device is slow').catch(ignore)
    isLate = data === undefined
    identity.throwIfAborted()
    if (data !== undefined) return data
  }
  // Reset it, so that it shows whether a write has invalidated the query during this request.
  if (query.state.isInvalidated) query.setState({ isInvalidated: false })
  askedAt.set(query, Date.now())
  let data: Data
  try {
    data = await queryFunction(context)
  } finally {
    identity.throwIfAborted()
  }
  // Writes don't cancel first requests, so an answer invalidated meanwhile has to be fetched again.
  if (query.state.isInvalidated) {
    notifyManager.schedule(() => correct(query, { isInvalidated: true }))
  }
  if (stored) notifyManager.schedule(() => void stored.persistQuery(query).catch(ignore))
  return data
}

/** Shows the stored answer for a query paused without a connection, whose function hasn't run. */
export async function restorePausedQuery(query: Query): Promise<void> {
  const identity = getIdentitySignal()
  const isWaiting = () => query.state.fetchStatus === 'paused' && isUnanswered(query)
  if (!isWaiting()) return
  await openStoredFor(query)?.retrieveQuery(query.queryHash, ({ state }) => {
    if (!identity.aborted && isWaiting()) showStored(query, state)
  })
}

/** Stores the query in its current state. */
export async function persistQuery(query: Query): Promise<void> {
  if (!isUnanswered(query)) await openStoredFor(query)?.persistQuery(query).catch(ignore)
}

/** Stores cached data after a direct change (`setQueryData`), which isn't stored automatically. */
export async function persistQueryByKey(
  queryKey: QueryKey,
  queryClient: QueryClient,
): Promise<void> {
  const query = queryClient.getQueryCache().find({ queryKey })
  if (query) await persistQuery(query)
}

interface StoredAnswer<Data> {
  state: { data: Data; dataUpdatedAt: number; isInvalidated: boolean }
}

/** Reads a stored answer. Removes it if it's damaged or expired. */
export async function readStored<Data>(key: string): Promise<StoredAnswer<Data> | undefined> {
  const stored = await storage.getItem(key)
  if (!stored) return undefined
  try {
    const answer = JSON.parse(stored)
    if (Date.now() - answer.state.dataUpdatedAt < KEPT_FOR) return answer
  } catch {
    // removed below
  }
  await storage.removeItem(key)
  return undefined
}

/** Storage keys of all answers whose query key begins with one of the given keys. */
async function listStoredKeys(prefix: string, queryKeys: readonly QueryKey[]): Promise<string[]> {
  const beginnings = queryKeys.map((queryKey) => `${prefix}-${hashKey(queryKey).slice(0, -1)}`)
  return (await storage.keys()).filter((key) =>
    beginnings.some((begin) => key.startsWith(`${begin},`) || key === `${begin}]`),
  )
}

/** Changes stored answers that aren't in the query client's memory. */
export async function changeStored<Data>(
  queryClient: QueryClient,
  queryKeys: readonly QueryKey[],
  change: (state: StoredAnswer<Data>['state']) => void,
): Promise<void> {
  const prefix = getPrefixOfScope()
  if (prefix === undefined) return
  /** Whether a stored answer isn't in memory; those in memory are stored again after each change. */
  const isOnlyStored = (key: string): boolean => {
    const query = queryClient.getQueryCache().get(key.slice(prefix.length + 1))
    return !query || isUnanswered(query)
  }
  const stored = (await listStoredKeys(prefix, queryKeys)).filter(isOnlyStored)
  await Promise.all(
    stored.map(async (key) => {
      const answer = await readStored<Data>(key)
      if (!answer) return
      change(answer.state)
      await storage.setItem(key, JSON.stringify(answer))
    }),
  )
}

/**
 * Invalidates stored answers that aren't in memory, so that they don't count as fresh later. Only those of
 * rarely changing data could.
 */
export async function invalidateStored(
  queryClient: QueryClient,
  queryKeys: readonly QueryKey[],
): Promise<void> {
  const lasting = queryKeys.filter(([root]) => LASTING_ROOTS.includes(root))
  if (lasting.length === 0) return
  await changeStored(queryClient, lasting, (state) => {
    state.isInvalidated = true
  })
}

export interface KnownAnswer<Data> {
  data: Data
  updatedAt: number
}

/** The newest stored answer whose key starts with `queryKey`, for example yesterday's. */
export async function findStoredAnswer<Data>(
  queryKey: QueryKey,
): Promise<KnownAnswer<Data> | null> {
  const prefix = getPrefixOfScope()
  if (prefix === undefined) return null
  const stored = await listStoredKeys(prefix, [queryKey])
  const answers = await Promise.all(stored.map((key) => readStored<Data>(key)))
  const known = answers.flatMap((answer) =>
    answer ? { data: answer.state.data, updatedAt: answer.state.dataUpdatedAt } : [],
  )
  return known.sort((a, b) => b.updatedAt - a.updatedAt)[0] ?? null
}
