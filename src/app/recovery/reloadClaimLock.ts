import { runInStep } from '@/core/tabsInStep'
import { withIndexedDbLease } from '@/identity/lease'

import { readEpochText } from './records'

const LEASE = 'palvano:pwa-build-reload:v1'
const PATIENCE = {
  heartbeatIntervalMs: 2000,
  openTimeoutMs: 3000,
  ttlMs: 10_000,
  waitTimeoutMs: 12_000,
}

/** Runs `change` in one tab at a time; resolves to null if the lock can't be obtained. */
export async function withReloadClaimLock<Result>(
  change: () => Result | Promise<Result>,
): Promise<Result | null> {
  try {
    return await withIndexedDbLease(
      LEASE,
      ({ assertOwned }) =>
        runInStep(LEASE, readEpochText, async () => {
          await assertOwned()
          return change()
        }),
      PATIENCE,
    )
  } catch (error) {
    console.warn('[pwa] The recovery record is not available:', error)
    return null
  }
}
