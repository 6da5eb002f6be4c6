import { isRecord, parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

import { OWNER_KEY, RECORD_KEY } from './presence'
import type { RestTimerContext, RestTimerStatus } from './types'

const TOMBSTONE_KEY = 'palvano-rest-timer-removal-authz-v2'
const REVISION_KEY = 'palvano-rest-timer-revision-authz-v2'
const KEYS = [RECORD_KEY, TOMBSTONE_KEY, OWNER_KEY]

/** The timer as stored for all tabs. The record is missing while no rest is running. */
export interface RestTimerRecord extends RestTimerContext {
  version: 5
  timerId: string
  ownerId: string
  ownerEpoch: number
  status: Exclude<RestTimerStatus, 'idle'>
  totalSeconds: number
  /** The end of the rest in epoch milliseconds; null while paused. */
  endAt: number | null
  pausedRemainingSeconds: number | null
  /** When the timer was paused, in epoch milliseconds. */
  pausedAt?: number
  completionNotified: boolean
  /** Whether the end was announced, or needn't be announced any more. */
  completionDelivered: boolean
  revision: number
  signalSyncPending: boolean
  signalSyncToken: string | null
  signalSyncNeedsRevision: boolean
}

/** Marks the last removed timer, so that a late write by another tab doesn't bring it back. */
export interface RestTimerTombstone {
  ownerId: string
  timerId: string
  revision: number
  ownerEpoch: number
  removedAt: number
}

/** The person whose timer the device stores. Each change of person raises the epoch. */
interface RestTimerOwner {
  version: 2
  ownerId: string | null
  epoch: number
}

/** Values that a full or blocked storage refuses, so that the timer works at least on this page. */
const unkept = new Map<string, string>()

const read = (key: string): string | null => unkept.get(key) ?? deviceValues.read(key)

function write(key: string, value: string): void {
  unkept.delete(key)
  if (!deviceValues.write(key, value)) unkept.set(key, value)
}

function remove(key: string): void {
  unkept.delete(key)
  deviceValues.remove(key)
}

/** Another tab's value replaces the one in memory. Events without a key mean that all was cleared. */
export function forgetUnkept(key: string | null): void {
  if (key === null) unkept.clear()
  else unkept.delete(key)
}

export const readStorageState = (): string => KEYS.map(deviceValues.read).join('\n')

const isTime = (value: unknown): boolean => value === null || Number.isFinite(value)

const isTimer = (value: unknown): value is RestTimerRecord =>
  isRecord(value) &&
  value.version === 5 &&
  [value.timerId, value.ownerId, value.workoutScope, value.returnPath].every(
    (text) => typeof text === 'string',
  ) &&
  ['running', 'paused', 'completed'].includes(String(value.status)) &&
  [value.ownerEpoch, value.revision, value.totalSeconds].every(Number.isSafeInteger) &&
  [value.endAt, value.pausedRemainingSeconds].every(isTime)

const isTombstone = (value: unknown): value is RestTimerTombstone =>
  isRecord(value) && typeof value.timerId === 'string' && Number.isSafeInteger(value.revision)

function readOwner(): RestTimerOwner | null {
  const owner = parseRecord(read(OWNER_KEY))
  if (owner?.version !== 2 || !Number.isSafeInteger(owner.epoch)) return null
  const { ownerId, epoch } = owner
  return {
    version: 2,
    ownerId: typeof ownerId === 'string' ? ownerId : null,
    epoch: Number(epoch),
  }
}

/** The epoch of this person's timer; null if the timer is another person's, or nobody's after a sign-out. */
export function findOwnerEpoch(ownerId: string): number | null {
  const owner = readOwner()
  if (!owner) return 1
  return owner.ownerId === ownerId ? owner.epoch : null
}

/** Call this, and all functions below that write, within `withStorageLock`. */
export function claimOwnership(ownerId: string | null): void {
  const owner = readOwner()
  if (owner?.ownerId === ownerId) return
  const next: RestTimerOwner = { version: 2, ownerId, epoch: (owner?.epoch ?? 0) + 1 }
  write(OWNER_KEY, JSON.stringify(next))
}

export function readAnyTimer(): RestTimerRecord | null {
  const timer = parseRecord(read(RECORD_KEY))
  return isTimer(timer) ? timer : null
}

/** Null for a removed timer and for one of an earlier sign-in. */
export function readTimer(ownerId: string): RestTimerRecord | null {
  const timer = readAnyTimer()
  if (timer?.ownerId !== ownerId || timer.ownerEpoch !== findOwnerEpoch(ownerId)) return null
  const removed = parseRecord(read(TOMBSTONE_KEY))
  const isRemoved =
    isTombstone(removed) && removed.timerId === timer.timerId && removed.revision >= timer.revision
  return isRemoved ? null : timer
}

export function writeTimer(timer: RestTimerRecord): void {
  write(RECORD_KEY, JSON.stringify(timer))
}

export function removeTimer(timer: RestTimerRecord): RestTimerTombstone {
  const { ownerId, timerId, revision, ownerEpoch } = timer
  const tombstone = { ownerId, timerId, revision, ownerEpoch, removedAt: Date.now() }
  write(TOMBSTONE_KEY, JSON.stringify(tombstone))
  remove(RECORD_KEY)
  return tombstone
}

/** Higher than all revisions used on this device for this person, and than the `known` ones. */
export function allocateRevision(ownerId: string, ...known: number[]): number {
  const key = `${REVISION_KEY}:${ownerId}`
  const mark = Number(read(key))
  const revision = 1 + Math.max(Number.isSafeInteger(mark) ? mark : 0, 0, ...known)
  write(key, String(revision))
  return revision
}
