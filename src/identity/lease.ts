/*
 * Gives one tab at a time the right to run a piece of work, by means of a record in IndexedDB that
 * names the owner and an expiry time. The work starts once the record is claimed; a timer then
 * keeps moving the expiry forward, and ownership is checked once more before the result is
 * returned. Every read and change of the record goes through one transaction helper. A failed
 * renewal is remembered, so later checks reject with it.
 */
import type { DBSchema } from 'idb'

import { Connection } from '@/core/connection'
import { withTimeout } from '@/core/timeout'
import { repeatAfterReturn } from '@/core/visit'

import {
  IndexedDbLeaseLostError,
  IndexedDbLeaseTimeoutError,
  IndexedDbLeaseUnavailableError,
} from './errors'

interface LeaseRecord {
  name: string
  ownerId: string
  /** After this time the lease is free, even if its tab has crashed. */
  expiresAt: number
}

interface LeaseDatabase extends DBSchema {
  leases: { key: string; value: LeaseRecord }
}

export interface LeaseOptions {
  ttlMs?: number
  heartbeatIntervalMs?: number
  waitTimeoutMs?: number
  retryIntervalMs?: number
  openTimeoutMs?: number
  ownerId?: string
}

export interface LeaseGuard {
  /** Renews the lease, or rejects when another tab has taken it. */
  assertOwned: () => Promise<void>
}

const DEFAULTS = {
  ttlMs: 30_000,
  heartbeatIntervalMs: 5000,
  waitTimeoutMs: 3000,
  retryIntervalMs: 50,
  openTimeoutMs: 3000,
}

const sleep = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds))

function createOwnerId(): string {
  try {
    return crypto.randomUUID()
  } catch {
    // `randomUUID` exists on secure origins only.
  }
  try {
    const bytes = crypto.getRandomValues(new Uint8Array(16))
    // Padding keeps two digits per byte, so 10 becomes "0a" and the id has 32 characters.
    return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  } catch (error) {
    throw new IndexedDbLeaseUnavailableError(error)
  }
}

const leases = new Connection<LeaseDatabase>('palvano-cross-tab-leases', (database) => {
  database.createObjectStore('leases', { keyPath: 'name' })
})

class Lease implements LeaseGuard {
  /**
   * The failure that ended the lease. Once set, it stops the heartbeat and is thrown by each later
   * `assertOwned`.
   */
  #failure: unknown = null
  #heartbeat: ReturnType<typeof setTimeout> | undefined
  #renewal: Promise<void> | null = null
  #isReleased = false

  constructor(
    private readonly name: string,
    private readonly ownerId: string,
    private readonly options: typeof DEFAULTS,
  ) {}

  /** Reads the record and replaces it in one transaction, so that two tabs never both win. */
  async #exchange(
    decide: (record: LeaseRecord | undefined, now: number) => LeaseRecord | 'delete' | 'keep',
  ): Promise<boolean> {
    const { openTimeoutMs } = this.options
    try {
      return await repeatAfterReturn(async (hold) => {
        const database = await withTimeout(leases.open(), openTimeoutMs, 'Lease open timeout')
        const transaction = database.transaction('leases', 'readwrite')
        hold(transaction)
        // `decide` has to be synchronous: an IndexedDB transaction commits itself when it has no
        // pending request, so waiting for anything else here would break the read and the write
        // apart.
        const next = decide(await transaction.store.get(this.name), Date.now())
        if (next === 'delete') await transaction.store.delete(this.name)
        else if (next !== 'keep') await transaction.store.put(next)
        // Only a committed change counts as a claim, a renewal or a deletion.
        await transaction.done
        return next !== 'keep'
      })
    } catch (error) {
      throw new IndexedDbLeaseUnavailableError(error)
    }
  }

  #claim(now: number): LeaseRecord {
    return { name: this.name, ownerId: this.ownerId, expiresAt: now + this.options.ttlMs }
  }

  async acquire(): Promise<void> {
    const deadline = Date.now() + this.options.waitTimeoutMs
    // A missing record, an expired one and one with the same owner id are all free to claim.
    const isTaken = (record: LeaseRecord | undefined, now: number): boolean =>
      record !== undefined && record.ownerId !== this.ownerId && record.expiresAt > now
    // The claim is tried before the deadline is checked, so a `waitTimeoutMs` of 0 still gives one
    // attempt. With 20 ms remaining, the pause is 20 ms instead of the usual 50.
    while (
      !(await this.#exchange((record, now) => (isTaken(record, now) ? 'keep' : this.#claim(now))))
    ) {
      const remaining = deadline - Date.now()
      if (remaining <= 0) throw new IndexedDbLeaseTimeoutError(this.name)
      await sleep(Math.min(this.options.retryIntervalMs, remaining))
    }
    this.#scheduleHeartbeat()
  }

  async assertOwned(): Promise<void> {
    if (this.#failure) throw this.#failure
    // Renews only a claim that still runs. An own record past its expiry counts as lost too, even
    // if no other tab has taken it.
    const isOwned = await this.#exchange((record, now) =>
      record?.ownerId === this.ownerId && record.expiresAt > now ? this.#claim(now) : 'keep',
    )
    if (isOwned) return
    this.#failure ??= new IndexedDbLeaseLostError(this.name)
    throw this.#failure
  }

  #scheduleHeartbeat(): void {
    if (this.#isReleased || this.#failure) return
    // The next timer starts only when the renewal has finished, so slow renewals never pile up.
    // With the defaults, a claim made at 0 s runs until 30 s, and the renewal at about 5 s extends
    // it to about 35 s.
    this.#heartbeat = setTimeout(() => {
      this.#renewal = this.assertOwned()
        .catch((error: unknown) => void (this.#failure ??= error))
        .then(() => this.#scheduleHeartbeat())
    }, this.options.heartbeatIntervalMs)
  }

  async release(): Promise<void> {
    // Set before waiting for the renewal under way, which would otherwise schedule another
    // heartbeat when it finishes.
    this.#isReleased = true
    clearTimeout(this.#heartbeat)
    await this.#renewal
    try {
      // The owner is compared again, because another tab may hold the lease by now and its record
      // must stay.
      await this.#exchange((record) => (record?.ownerId === this.ownerId ? 'delete' : 'keep'))
    } catch {
      // The record expires by itself.
    }
  }
}

/** Holds a lease shared by all tabs while the callback runs, for browsers without named locks. */
export async function withIndexedDbLease<T>(
  name: string,
  callback: (guard: LeaseGuard) => Promise<T>,
  { ownerId = createOwnerId(), ...given }: LeaseOptions = {},
): Promise<T> {
  const options = { ...DEFAULTS, ...given }
  const { ttlMs, heartbeatIntervalMs, openTimeoutMs, retryIntervalMs, waitTimeoutMs } = options
  // `Math.min` yields NaN if one of the values is NaN or undefined, and the comparison then fails
  // as well.
  const isPositive = Math.min(ttlMs, heartbeatIntervalMs, openTimeoutMs, retryIntervalMs) > 0
  if (!name || !ownerId || !isPositive || waitTimeoutMs < 0) {
    throw new TypeError('Invalid IndexedDB lease options')
  }
  const lease = new Lease(name, ownerId, options)
  // Outside the `try`: when the lease wasn't obtained, there is nothing to release.
  await lease.acquire()
  try {
    const result = await callback({ assertOwned: () => lease.assertOwned() })
    // Work that outlived its lease may have overlapped with another tab's, so its result is
    // withheld and the call rejects.
    await lease.assertOwned()
    return result
  } finally {
    await lease.release()
  }
}
