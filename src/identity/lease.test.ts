/*
 * Runs the lease against a real database record, with a second tab imitated by a competing call or
 * by a record written directly. The tests cover taking turns, waiting, takeover after expiry, loss
 * during work and release after a failure. Each test uses its own lease name, so no record of one
 * affects another.
 */
import { openDB } from 'idb'
import { expect, test } from 'vitest'

import { withIndexedDbLease, type LeaseOptions } from './lease'

/**
 * Renewal every 50 ms keeps a claim of 200 ms alive during the 300 ms of work in the first test.
 */
const quick: LeaseOptions = { ttlMs: 200, heartbeatIntervalMs: 50, waitTimeoutMs: 100 }
const pause = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds))

/**
 * There is no upgrade callback here: the `leases` store must have been created by an earlier
 * `withIndexedDbLease` call, as in the first test.
 */
const openLeases = () => openDB('palvano-cross-tab-leases', 1)

/** Takes the lease for another tab, regardless of who holds it. */
async function take(name: string, expiresAt: number): Promise<void> {
  const database = await openLeases()
  await database.put('leases', { name, ownerId: 'other-tab', expiresAt })
  database.close()
}

async function readOwner(name: string): Promise<string | undefined> {
  const database = await openLeases()
  const record = await database.get('leases', name)
  database.close()
  return record?.ownerId
}

test('work of two tabs never overlaps, and outlives the time a claim lasts', async () => {
  const steps: string[] = []
  const work = (tab: string) => async (): Promise<void> => {
    steps.push(`${tab} begins`)
    await pause(300)
    steps.push(`${tab} ends`)
  }
  // The second call may wait 2000 ms, because the 100 ms in `quick` would run out during the
  // other's work.
  await Promise.all([
    withIndexedDbLease('turns', work('a'), quick),
    withIndexedDbLease('turns', work('b'), { ...quick, waitTimeoutMs: 2000 }),
  ])
  const [first = '', second = ''] = [steps[0]?.slice(0, 1), steps[2]?.slice(0, 1)]
  expect(steps).toEqual([`${first} begins`, `${first} ends`, `${second} begins`, `${second} ends`])
})

test('waits no longer than asked, and takes over what has expired', async () => {
  await take('held', Date.now() + 10_000)
  const work = (): Promise<string> => Promise.resolve('done')
  await expect(withIndexedDbLease('held', work, quick)).rejects.toMatchObject({
    name: 'IndexedDbLeaseTimeoutError',
  })
  await take('held', Date.now() - 1)
  // Even with no waiting time the lease is tried once, which is enough for an expired record.
  expect(await withIndexedDbLease('held', work, { ...quick, waitTimeoutMs: 0 })).toBe('done')
})

test('a lost lease fails the work and is left to its new holder', async () => {
  const work = async (): Promise<string> => {
    await take('lost', Date.now() + 10_000)
    return 'done too late'
  }
  // The callback itself succeeds; the ownership check after it finds the other tab's record and
  // rejects.
  await expect(withIndexedDbLease('lost', work, quick)).rejects.toMatchObject({
    name: 'IndexedDbLeaseLostError',
  })
  expect(await readOwner('lost')).toBe('other-tab')
})

test('work that fails gives the lease back', async () => {
  const failing = withIndexedDbLease('failed', () => Promise.reject(new Error('no')), quick)
  await expect(failing).rejects.toThrow('no')
  expect(await readOwner('failed')).toBeUndefined()
})
