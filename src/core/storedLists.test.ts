/*
 * Checks that a long list stored record by record survives new pages, competing tabs and sweeps.
 * Each simulated page gets its own query client with an empty cache, while all of them share one
 * key-value storage, so whatever a later page shows without a working request must have come from
 * there. The storage is cleared before each test.
 */
import type { QueryClient } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'

import { clearKeyValues } from '@/testing/clearKeyValues'

import { del, get, keys, set } from './keyValues'
import { createAppQueryClient } from './queryClient'
import { persistQueryByKey } from './queryPersistence'
import { sweepStoredQueries } from './sweepStoredQueries'

interface Launch {
  clients: { clientId: string; plan: string }[]
}

const queryKey = ['workout-launch']
/**
 * The tests read, write and delete this key directly, so it must match the persister's spelling
 * exactly. The colon of the scope `authz:marina` appears in it as `%3A`.
 */
const answerKey =
  'palvano-query-authorization-scope-v2:authz%3Amarina:palvano-query-["workout-launch"]'
/**
 * Never settles, so a page opened with it can get its answer from storage only.
 */
const unanswered = (): Promise<Launch> => new Promise(() => undefined)

beforeEach(clearKeyValues)

const launch = (...plans: string[]): Launch => ({
  clients: plans.map((plan, index) => ({ clientId: `client-${index}`, plan })),
})

/** Requests the list in a new page, whose cache is empty. */
function openPage(queryFn: () => Promise<Launch> = unanswered) {
  // The same scope for each page makes them share one stored answer, as tabs of one user do.
  const queryClient = createAppQueryClient(() => 'authz:marina')
  const meta = { longList: { name: 'clients', id: 'clientId' } }
  const answer = queryClient.fetchQuery({ queryKey, queryFn, meta, staleTime: Infinity })
  return { queryClient, answer }
}

/**
 * Clients that don't change keep their object, by which the storing code recognises records it
 * needn't write again. `setQueryData` doesn't run the query function, hence the explicit
 * persisting.
 */
async function change(queryClient: QueryClient, clientId: string, plan: string): Promise<void> {
  queryClient.setQueryData<Launch>(queryKey, (known) => ({
    clients: (known?.clients ?? []).map((client) =>
      client.clientId === clientId ? { clientId, plan } : client,
    ),
  }))
  await persistQueryByKey(queryKey, queryClient)
}

async function readFirst(): Promise<void> {
  await openPage(() => Promise.resolve(launch('A', 'B', 'C'))).answer
  // The answer resolves before it is stored, so this polls. Records are written before the answer
  // that lists their ids; once the answer is there, they are too.
  await vi.waitFor(async () => expect(await get(answerKey)).toBeDefined())
}

test('what two tabs have changed in a long list outlives both', async () => {
  await readFirst()
  // Both pages restore A, B, C before either changes anything. The second therefore still has plan
  // A for `client-0` when it stores C2, and would bring A back if it wrote the whole list.
  const [one, other] = [openPage(), openPage()]
  await Promise.all([one.answer, other.answer])
  await change(one.queryClient, 'client-0', 'A2')
  await change(other.queryClient, 'client-2', 'C2')
  expect(await openPage().answer).toEqual(launch('A2', 'B', 'C2'))
})

test('a list that an earlier version has stored in one piece is still read', async () => {
  const state = { data: launch('A', 'B'), dataUpdatedAt: Date.now() }
  // Only the buster `records` marks an answer that holds ids; with an empty one, the list is taken
  // as it stands.
  await set(answerKey, JSON.stringify({ buster: '', queryHash: '', queryKey, state }))
  expect(await openPage().answer).toEqual(launch('A', 'B'))
})

test('records leave the device with their list', async () => {
  await readFirst()
  const stored = await keys()
  await sweepStoredQueries()
  // The answer still contains each id, so the first sweep must remove nothing.
  expect(await keys()).toEqual(stored)
  // Deletes the answer alone. Its three records stay behind, and the next sweep has to find them
  // without it.
  await del(answerKey)
  await sweepStoredQueries()
  expect(await keys()).toEqual([])
})
