/*
 * Checks how the app's query client and the stored answers work together across reloads, which are
 * imitated by opening a new client with an empty cache over the same storage. `openPage` makes
 * such a client, `openScreen` observes a query and lists what it showed, and `visit` uses both to
 * get one answer stored. A test sets the next answer of `fetchProgram` before the step that asks
 * for it; without one, the request stays open and only stored data can appear. `scope` decides
 * whose entries a page reads and writes.
 */
import { onlineManager, QueryObserver, type QueryClient, type QueryKey } from '@tanstack/vue-query'
import { openDB } from 'idb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { clearKeyValues } from '@/testing/clearKeyValues'

import { ApiError } from './errors'
import { endIdentity } from './identityChange'
import { get, keys, set } from './keyValues'
import { createAppQueryClient } from './queryClient'
import { changeStored, invalidateStored, persistQueryByKey } from './queryPersistence'
import { sweepStoredQueries } from './sweepStoredQueries'

const DAY = 24 * 60 * 60 * 1000
const program: QueryKey = ['my', 'program']
/** Unlike other stored answers, this one isn't fetched again by each page. */
const catalogue: QueryKey = ['exercise-catalog', 'intro']
/**
 * Expects the scope already encoded: `authz:anna` is stored under `authz%3Aanna`.
 */
const storageKey = (scope: string): string =>
  `palvano-query-authorization-scope-v2:${scope}:palvano-query-["my","program"]`

const fetchProgram = vi.fn<() => Promise<string>>()
let scope: string | null
let stops: (() => void)[]

beforeEach(async () => {
  await clearKeyValues()
  fetchProgram.mockImplementation(() => new Promise(() => undefined)) // never answers
  scope = 'authz:anna'
  stops = []
})

afterEach(() => {
  for (const stop of stops) stop()
  // The online state belongs to the whole module, so a test that goes offline would affect the
  // next ones.
  onlineManager.setOnline(true)
})

/** A page after a reload: its cache is empty, but stored answers are still there. */
function openPage(): QueryClient {
  // The scope is read through a function, so a test can change it after a page was opened.
  const client = createAppQueryClient(() => scope)
  // Connects the client to the online state; without it, nothing would be fetched when the
  // connection returns.
  client.mount()
  stops.push(() => {
    client.clear()
    client.unmount()
  })
  return client
}

/** A screen that shows the query; the list holds everything the user saw. */
function openScreen(client: QueryClient, queryKey = program): unknown[] {
  const seen: unknown[] = []
  const observer = new QueryObserver(client, { queryKey, queryFn: fetchProgram })
  const unsubscribe = observer.subscribe(({ data, error }) => {
    // An error hides the data that the query still has, so a failed refresh is listed after the
    // stored answer. Repeated notifications with the same value are listed once.
    const shown = error ?? data
    if (shown !== undefined && shown !== seen.at(-1)) seen.push(shown)
  })
  stops.push(unsubscribe)
  return seen
}

/** Waits for pending writes to the storage, and lists its keys. */
async function listStored(): Promise<IDBValidKey[]> {
  await new Promise((resolve) => setTimeout(resolve))
  return keys()
}

async function visit(answer: string): Promise<void> {
  fetchProgram.mockResolvedValueOnce(answer)
  const seen = openScreen(openPage())
  await vi.waitFor(() => expect(seen).toEqual([answer]))
  // An answer is shown before it is stored. Without this wait, the next page could open while the
  // storage is still empty.
  await vi.waitFor(async () =>
    expect(await keys()).toContain(storageKey(encodeURIComponent(scope ?? ''))),
  )
}

/**
 * Makes anna's stored program older by changing the time inside its entry. It needs an entry to be
 * there: an empty text can't be parsed.
 */
async function ageStored(milliseconds: number): Promise<void> {
  const key = storageKey('authz%3Aanna')
  const entry = JSON.parse((await get<string>(key)) ?? '')
  entry.state.dataUpdatedAt -= milliseconds
  await set(key, JSON.stringify(entry))
}

test('after a reload a screen shows what is stored, and asks the service once, however young it is', async () => {
  await visit('Грудь')
  fetchProgram.mockResolvedValueOnce('Спина')
  const client = openPage()
  const young = openScreen(client)
  await vi.waitFor(() => expect(young).toEqual(['Грудь', 'Спина']))
  // A second screen on the same page is served from the cache, so the count stays at 2: one
  // request of `visit` and one of this page.
  openScreen(client)
  expect(fetchProgram).toHaveBeenCalledTimes(2)

  await ageStored(DAY)
  fetchProgram.mockResolvedValueOnce('Ноги')
  const old = openScreen(openPage())
  await vi.waitFor(() => expect(old).toEqual(['Спина', 'Ноги']))
})

test('what a write has made stale is asked for again, also when the page is reloaded at once', async () => {
  fetchProgram.mockResolvedValueOnce('Жим')
  const client = openPage()
  const seen = openScreen(client, catalogue)
  await vi.waitFor(() => expect(seen).toEqual(['Жим']))
  // The request that this starts never gets an answer, so the mark in the storage is the only
  // trace of the write.
  void client.invalidateQueries() // the page is left before the new answer arrives
  await vi.waitFor(async () => {
    const [key = ''] = await keys()
    expect(JSON.parse((await get<string>(key)) ?? '').state.isInvalidated).toBe(true)
  })
  fetchProgram.mockResolvedValueOnce('Тяга')
  // A fresh catalogue isn't fetched again by a new page, so the second answer can only be due to
  // the stored mark.
  const after = openScreen(openPage(), catalogue)
  await vi.waitFor(() => expect(after).toEqual(['Жим', 'Тяга']))
})

const leaveAlone = () => undefined
/** Observes the query without running it, like a closed dialog. */
const lookWithoutAsking = (client: QueryClient) => {
  // A disabled observer puts the query into the cache without data and without a request.
  const observer = new QueryObserver(client, { queryKey: catalogue, enabled: false })
  stops.push(observer.subscribe(() => undefined))
}

// The second column is the key that the write names: once only the beginning of the stored key,
// and twice the whole. In the last case the page's cache knows the query but has no data for it.
test.each([
  ['no screen has opened yet', ['exercise-catalog'], leaveAlone],
  ['no screen has opened yet', catalogue, leaveAlone],
  ['a screen knows without its answer', catalogue, lookWithoutAsking],
])('a write reaches what %s: %j', async (_, written, look) => {
  fetchProgram.mockResolvedValueOnce('Жим')
  const first = openScreen(openPage(), catalogue)
  await vi.waitFor(() => expect(first).toEqual(['Жим']))
  expect(await listStored()).toHaveLength(1)
  const client = openPage()
  look(client)
  // Begins with the same letters as `intro` but is another element, so a comparison of the keys as
  // plain text would wrongly match it.
  await invalidateStored(client, [['exercise-catalog', 'introduction']]) // another, similar key
  const before = openScreen(openPage(), catalogue)
  await vi.waitFor(() => expect(before).toEqual(['Жим']))
  expect(fetchProgram).toHaveBeenCalledTimes(1) // the stored answer is still fresh

  await invalidateStored(client, [written])
  fetchProgram.mockResolvedValueOnce('Тяга')
  const after = openScreen(client, catalogue)
  await vi.waitFor(() => expect(after).toEqual(['Жим', 'Тяга']))
})

test('a damaged stored answer keeps no other from being marked', async () => {
  await visit('Жим')
  // Shares the beginning `my` with the intact entry, so the change reaches both.
  const damaged = storageKey('authz%3Aanna').replace('["my","program"]', '["my","day"]')
  await set(damaged, '{"state":')
  await changeStored(openPage(), [['my']], (state) => {
    state.isInvalidated = true
  })
  // The entry that can't be parsed is removed on the way.
  expect(await keys()).toEqual([storageKey('authz%3Aanna')])
  const stored = (await get<string>(storageKey('authz%3Aanna'))) ?? ''
  expect(JSON.parse(stored).state.isInvalidated).toBe(true)
})

test('a first answer that a write has overtaken is asked for again', async () => {
  let answer: (program: string) => void = () => undefined
  fetchProgram.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)))
  const client = openPage()
  const seen = openScreen(client)
  await vi.waitFor(() => expect(fetchProgram).toHaveBeenCalledTimes(1))
  // The query has no data yet, so the library keeps the running request instead of starting
  // another. Its answer may be older than the write, and storing it as fresh would hide the
  // change.
  void client.invalidateQueries()
  fetchProgram.mockResolvedValueOnce('Спина')
  answer('Грудь')
  await vi.waitFor(() => expect(seen).toEqual(['Грудь', 'Спина']))
  expect(fetchProgram).toHaveBeenCalledTimes(2)
})

test('an answer that nobody waited for and a write has overtaken is asked for again when it is needed', async () => {
  const client = openPage()
  lookWithoutAsking(client)
  client.setQueryData(catalogue, 'Жим')
  let answer: (program: string) => void = () => undefined
  fetchProgram.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)))
  const asked = fetchProgram.mock.calls.length
  // With `staleTime: 0` the request is made although the data have only just been set, like one
  // made ahead of need.
  const ahead = client.fetchQuery({ queryKey: catalogue, queryFn: fetchProgram, staleTime: 0 })
  await vi.waitFor(() => expect(fetchProgram).toHaveBeenCalledTimes(asked + 1))
  // The only observer is disabled, so this marks the query but starts no request.
  void client.invalidateQueries()
  answer('Жим')
  await ahead
  // Gives a request that shouldn't happen the time to show up before the count is checked.
  await new Promise((resolve) => setTimeout(resolve))
  expect(fetchProgram).toHaveBeenCalledTimes(asked + 1)

  fetchProgram.mockResolvedValueOnce('Тяга')
  // An enabled observer is what finally asks, which proves that the mark outlived the overtaken
  // answer.
  const seen = openScreen(client, catalogue)
  await vi.waitFor(() => expect(seen).toEqual(['Жим', 'Тяга']))
})

test('what is stored stays on the screen when it can not be refreshed', async () => {
  await visit('Грудь')
  await ageStored(DAY)
  fetchProgram.mockRejectedValueOnce(new Error('500'))
  const seen = openScreen(openPage())
  await vi.waitFor(() => expect(seen).toEqual(['Грудь', new Error('500')]))
})

// The service fails here, so a list with nothing but the error shows that the stored answer never
// reached the screen.
test.each([
  ['too old', () => ageStored(7 * DAY + 60_000)],
  ['damaged', () => set(storageKey('authz%3Aanna'), '{"state":')],
])('an entry that is %s gives way to the service', async (_, spoil) => {
  await visit('Грудь')
  await spoil()
  fetchProgram.mockRejectedValueOnce(new Error('503'))
  const seen = openScreen(openPage())
  await vi.waitFor(() => expect(seen).toEqual([new Error('503')]))
  expect(await listStored()).toEqual([])
})

/** Blocks the database for others, as a frozen page does. Returns the function that ends this. */
async function occupyDatabase(): Promise<() => void> {
  const database = await openDB('keyval-store')
  // While this transaction is open, others on the same store have to wait, even those that only
  // read.
  const store = database.transaction('keyval', 'readwrite').store
  const end = new AbortController()
  const stayBusy = async (): Promise<void> => {
    // IndexedDB ends a transaction as soon as it has no request left, so a new count follows each
    // finished one. After the abort none follows, and the others get their turn.
    while (!end.signal.aborted) await store.count()
    database.close()
  }
  void stayBusy()
  return () => end.abort()
}

// In the second row the service answers while the storage is still blocked. The late entry must
// not replace that answer, and `arrive` does nothing there, since its promise is already resolved.
test.each([
  ['is shown until the service answers', undefined, ['Грудь', 'Ноги']],
  ['takes the place of no answer', 'Спина', ['Спина']],
])('what is stored and comes late %s', async (_, answer, expected) => {
  await visit('Грудь')
  const endOccupation = await occupyDatabase()
  let arrive = (_answer: string): void => undefined
  fetchProgram.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        arrive = resolve
        if (answer) resolve(answer)
      }),
  )
  const seen = openScreen(openPage())
  // The second call, after that of `visit`, comes while the storage is blocked: the request
  // doesn't wait for the stored answer.
  await vi.waitFor(() => expect(fetchProgram).toHaveBeenCalledTimes(2))
  if (answer) await vi.waitFor(() => expect(seen).toEqual([answer]))
  endOccupation()
  await vi.waitFor(() => expect(seen).toEqual(expected.slice(0, 1)))
  // Leaves time for a late stored answer to appear wrongly before the list is compared again.
  await listStored()
  arrive('Ноги')
  await vi.waitFor(() => expect(seen).toEqual(expected))
})

test('what one scope stored stays hidden from another and comes back with its own', async () => {
  await visit('Анна')
  scope = 'authz:ilya'
  await visit('Илья')
  scope = 'authz:anna'
  // No answer is set for this page, so what it shows can only come from the storage.
  const seen = openScreen(openPage())
  await vi.waitFor(() => expect(seen).toEqual(['Анна']))
})

test('without a connection a screen shows what is stored and catches up later', async () => {
  await visit('Грудь')
  await ageStored(DAY)
  onlineManager.setOnline(false)
  const seen = openScreen(openPage())
  await vi.waitFor(() => expect(seen).toEqual(['Грудь']))
  expect(fetchProgram).toHaveBeenCalledTimes(1)

  // Set before the connection returns, because that starts the paused request at once.
  fetchProgram.mockResolvedValueOnce('Спина')
  onlineManager.setOnline(true)
  await vi.waitFor(() => expect(seen).toEqual(['Грудь', 'Спина']))
})

test.each([
  ['of a root that is not kept', 'authz:anna', ['notifications', 'unread']],
  ['of a session not confirmed yet', null, program],
])('an answer %s is not stored', async (_, durableScope, queryKey) => {
  scope = durableScope
  fetchProgram.mockResolvedValue('3')
  const client = openPage()
  const seen = openScreen(client, queryKey)
  await vi.waitFor(() => expect(seen).toEqual(['3']))
  // No such query is in the cache, and asking to store it must leave no entry either.
  await persistQueryByKey(['my', 'nothing'], client)
  expect(await listStored()).toEqual([])
})

test('an answer that arrives for another identity is neither shown nor stored', async () => {
  fetchProgram.mockImplementationOnce(async () => {
    // The identity ends while the request is running, so the answer belongs to nobody who is still
    // signed in.
    endIdentity()
    return 'Анна'
  })
  const seen = openScreen(openPage())
  await vi.waitFor(() => expect(fetchProgram).toHaveBeenCalled())
  expect(await listStored()).toEqual([])
  expect(seen).toEqual([])
})

test('what could not be answered is asked again by itself, ever less often', async () => {
  // Fixes the random part of the waits, so that the steps below hit them exactly.
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  vi.useFakeTimers()
  fetchProgram.mockImplementation(() => Promise.reject(new ApiError(503, null)))
  const asked = fetchProgram.mock.calls.length
  const client = openPage()
  openScreen(client, ['notifications'])
  const counts = []
  // Each step is the wait after the previous failure and must bring exactly one more request: at
  // once, then after 1, 3, 10 and 30 seconds.
  for (const wait of [0, 1000, 3000, 10_000, 30_000]) {
    await vi.advanceTimersByTimeAsync(wait)
    counts.push(fetchProgram.mock.calls.length - asked)
  }
  expect(counts).toEqual([1, 2, 3, 4, 5])

  fetchProgram.mockResolvedValueOnce('Грудь')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(fetchProgram.mock.calls.length - asked).toBe(6)
  void client.invalidateQueries()
  await vi.advanceTimersByTimeAsync(1000)
  // Two more than before: the request due to the invalidation fails at once, and its repetition
  // comes after one second. The success in between has set the waits back to the shortest.
  expect(fetchProgram.mock.calls.length - asked).toBe(8)

  fetchProgram.mockImplementation(() => Promise.reject(new ApiError(500, null)))
  await vi.advanceTimersByTimeAsync(300_000)
  // Only the repetition that was already due is made. It gets a 500, which unlike the 503 leads to
  // no further request within five minutes.
  expect(fetchProgram.mock.calls.length - asked).toBe(9)
  vi.useRealTimers()
})

test('data changed by hand survives a reload', async () => {
  await visit('Грудь')
  const client = openPage()
  client.setQueryData(program, 'Ноги')
  // Waited for, so that the entry is written before the next page looks for it.
  await persistQueryByKey(program, client)
  const seen = openScreen(openPage())
  await vi.waitFor(() => expect(seen).toEqual(['Ноги']))
})

test('what nobody may see any more leaves the device, whoever stored it', async () => {
  await visit('Анна')
  await ageStored(8 * DAY)
  scope = 'authz:ilya'
  await visit('Илья')
  await set('drafts', {})
  await sweepStoredQueries()
  // The sweep removes anna's entry although ilya is signed in, and leaves `drafts`, which is no
  // stored query. IndexedDB lists keys in ascending order, hence this sequence.
  expect(await listStored()).toEqual(['drafts', storageKey('authz%3Ailya')])
})
