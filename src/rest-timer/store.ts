import { ref, shallowRef } from 'vue'

import { runInStep } from '@/core/tabsInStep'
import { getStoredRestTimerRevision } from '@/push/registration'

import {
  allocateRevision,
  findOwnerEpoch,
  readStorageState,
  readTimer,
  removeTimer,
  writeTimer,
  type RestTimerRecord,
  type RestTimerTombstone,
} from './records'

const LOCK = 'palvano-rest-timer-storage-authz-v2'
const CHANNEL = 'palvano-rest-timer-sync-authz-v2'

interface RestTimerSyncMessage {
  sourceId: string
  state: RestTimerRecord | null
  removedIdentity: RestTimerTombstone | null
}

export const tabId = `${Date.now().toString(36)}:${Math.random().toString(36).slice(2)}`
export const channel = new BroadcastChannel(CHANNEL)

/** The person whose timer this tab shows. */
export const ownerId = ref<string | null>(null)
/** A copy for the screen; decisions are made on the stored timer. */
export const timer = shallowRef<RestTimerRecord | null>(null)

export const now = ref(Date.now())

export async function withTabLock<T>(name: string, work: () => Promise<T>): Promise<T> {
  if ('locks' in navigator) return navigator.locks.request(name, work)
  const { withIndexedDbLease } = await import('@/identity/lease') // only browsers without Web Locks need it
  return withIndexedDbLease(name, work)
}

/** All changes of the stored records must run in here, and must read them first. */
export const withStorageLock = <T>(work: () => T): Promise<T> =>
  withTabLock(LOCK, () => runInStep(LOCK, readStorageState, work))

/** Reads the stored timer, which other tabs change as well, and the current time. */
export function refreshTimer(): void {
  now.value = Date.now()
  const stored = ownerId.value === null ? null : readTimer(ownerId.value)
  if (JSON.stringify(stored) !== JSON.stringify(timer.value)) timer.value = stored
}

export function tellOtherTabs(
  state: RestTimerRecord | null,
  removedIdentity: RestTimerTombstone | null = null,
): void {
  const message: RestTimerSyncMessage = { sourceId: tabId, state, removedIdentity }
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a channel has none
  channel.postMessage(message)
}

export interface Hand {
  ownerId: string
  ownerEpoch: number
  allocateRevision: () => number
}

export interface Change {
  before: RestTimerRecord | null
  after: RestTimerRecord | null
}

/**
 * `decide` gets the stored timer and returns the next state, null to remove the timer, or undefined to
 * keep it. Resolves to undefined when nothing changed or the timer belongs to another person by now.
 */
export async function changeTimer(
  decide: (stored: RestTimerRecord | null, hand: Hand) => RestTimerRecord | null | undefined,
): Promise<Change | undefined> {
  const owner = ownerId.value
  if (owner === null) return undefined
  return withStorageLock(() => {
    const ownerEpoch = findOwnerEpoch(owner)
    if (ownerEpoch === null || ownerId.value !== owner) {
      refreshTimer()
      return undefined
    }
    const before = readTimer(owner)
    const after = decide(before, {
      ownerId: owner,
      ownerEpoch,
      allocateRevision: () =>
        allocateRevision(owner, before?.revision ?? 0, getStoredRestTimerRevision(owner)),
    })
    if (after) {
      writeTimer(after)
      tellOtherTabs(after)
    } else if (after === null && before) {
      tellOtherTabs(null, removeTimer(before))
    }
    refreshTimer()
    return after === undefined ? undefined : { before, after }
  })
}
