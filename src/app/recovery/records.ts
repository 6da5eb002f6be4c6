import { parseRecord } from '@/core/isRecord'
import { deviceValues, tabValues, type KeptValues } from '@/core/webStorage'

import { RECOVERY_REASONS, type RecoveryReason } from './bootstrapReload'
import { isBuildId } from './buildId'

const EPOCH_KEY = 'palvano:pwa-build-recovery:v1'
const TAB_KEY = 'palvano:pwa-tab-reload:v1'
const PHASES = [
  'detected',
  'updating-worker',
  'waiting-for-safety',
  'activating-worker',
  'reload-requested',
  'blocked',
] as const

export type RecoveryPhase = (typeof PHASES)[number]

interface BuildPair {
  fromBuildId: string
  targetBuildId: string
}

/** The progress of an update to another release, shared by all tabs of the browser. */
export interface PwaBuildRecoveryEpoch extends BuildPair {
  version: 1
  reason: RecoveryReason
  phase: RecoveryPhase
  activationAttemptCount: number
  /** Automatic reloads, at most one per release. */
  attemptCount: number
  startedAt: number
  updatedAt: number
}

/** Limits a tab to one automatic reload between the same two releases. */
interface PwaTabReloadRecord extends BuildPair {
  version: 1
  attemptCount: 0 | 1
}

const isCount = (value: unknown): boolean => Number.isInteger(value) && Number(value) >= 0

const isPair = ({ fromBuildId, targetBuildId }: Partial<Record<keyof BuildPair, unknown>>) =>
  isBuildId(fromBuildId) && isBuildId(targetBuildId) && fromBuildId !== targetBuildId

const isSamePair = (one: BuildPair | null, other: BuildPair): boolean =>
  one?.fromBuildId === other.fromBuildId && one.targetBuildId === other.targetBuildId

const isEpoch = (record: Record<string, unknown>): boolean =>
  record.version === 1 &&
  isPair(record) &&
  RECOVERY_REASONS.some((reason) => reason === record.reason) &&
  PHASES.some((phase) => phase === record.phase) &&
  isCount(record.activationAttemptCount) &&
  isCount(record.attemptCount) &&
  Number.isFinite(record.startedAt) &&
  Number.isFinite(record.updatedAt)

/** The stored JSON, which tabs compare to see whether they have the same state. */
export const readEpochText = (): string => deviceValues.read(EPOCH_KEY) ?? ''

export const isEpochKey = (key: string | null): boolean => key === null || key === EPOCH_KEY

export function readBuildRecoveryEpoch(): PwaBuildRecoveryEpoch | null {
  const record = parseRecord(readEpochText())
  return record && isEpoch(record) ? (record as unknown as PwaBuildRecoveryEpoch) : null
}

/** Returns null if the storage doesn't keep the value. */
function writeBuildRecoveryEpoch(epoch: PwaBuildRecoveryEpoch): PwaBuildRecoveryEpoch | null {
  const text = JSON.stringify(epoch)
  deviceValues.write(EPOCH_KEY, text)
  return readEpochText() === text ? epoch : null
}

/** Continues an earlier recovery to the same release with its counters, also one of another tab. */
export function beginBuildRecoveryEpoch(
  request: BuildPair & { reason: RecoveryReason },
): PwaBuildRecoveryEpoch | null {
  if (!isPair(request)) return null
  const stored = readBuildRecoveryEpoch()
  if (stored?.targetBuildId === request.targetBuildId) return stored
  const now = Date.now()
  return writeBuildRecoveryEpoch({
    version: 1,
    fromBuildId: request.fromBuildId,
    targetBuildId: request.targetBuildId,
    reason: request.reason,
    phase: 'detected',
    activationAttemptCount: 0,
    attemptCount: 0,
    startedAt: now,
    updatedAt: now,
  })
}

function changeEpoch(
  epoch: PwaBuildRecoveryEpoch,
  change: (stored: PwaBuildRecoveryEpoch) => Partial<PwaBuildRecoveryEpoch> | null,
): PwaBuildRecoveryEpoch | null {
  const stored = readBuildRecoveryEpoch()
  const changes = stored && isSamePair(stored, epoch) ? change(stored) : null
  return stored && changes
    ? writeBuildRecoveryEpoch({ ...stored, ...changes, updatedAt: Date.now() })
    : null
}

export const setEpochPhase = (epoch: PwaBuildRecoveryEpoch, phase: RecoveryPhase) =>
  changeEpoch(epoch, () => ({ phase }))

export const markEpochActivationAttempt = (epoch: PwaBuildRecoveryEpoch) =>
  changeEpoch(epoch, ({ activationAttemptCount }) => ({
    phase: 'activating-worker',
    activationAttemptCount: activationAttemptCount + 1,
  }))

/** Returns null if any tab has already reloaded for this release: more reloads could become a loop. */
export const markEpochReloadRequested = (epoch: PwaBuildRecoveryEpoch) =>
  changeEpoch(epoch, ({ attemptCount }) =>
    attemptCount < 1 ? { phase: 'reload-requested', attemptCount: attemptCount + 1 } : null,
  )

/** Removes an abandoned recovery unless another tab has changed it since. */
export function clearBuildRecoveryEpoch(epoch: PwaBuildRecoveryEpoch): void {
  if (readBuildRecoveryEpoch()?.updatedAt === epoch.updatedAt) deviceValues.remove(EPOCH_KEY)
}

const isTabRecord = (record: Record<string, unknown>): boolean =>
  record.version === 1 && isPair(record) && (record.attemptCount === 0 || record.attemptCount === 1)

export function readTabReloadRecord(storage: KeptValues = tabValues): PwaTabReloadRecord | null {
  const record = parseRecord(storage.read(TAB_KEY))
  return record && isTabRecord(record) ? (record as unknown as PwaTabReloadRecord) : null
}

function writeTabReloadRecord(
  { fromBuildId, targetBuildId }: BuildPair,
  attemptCount: 0 | 1,
  storage: KeptValues,
): PwaTabReloadRecord | null {
  const record = { version: 1, fromBuildId, targetBuildId, attemptCount } as const
  return storage.write(TAB_KEY, JSON.stringify(record)) ? record : null
}

/** Returns null if the tab's storage doesn't work: then no automatic reload is allowed. */
export function ensureTabReloadRecord(
  pair: BuildPair,
  storage: KeptValues = tabValues,
): PwaTabReloadRecord | null {
  if (!isPair(pair)) return null
  const stored = readTabReloadRecord(storage)
  return isSamePair(stored, pair) ? stored : writeTabReloadRecord(pair, 0, storage)
}

export function claimTabReload(
  pair: BuildPair,
  storage: KeptValues = tabValues,
): PwaTabReloadRecord | null {
  const stored = readTabReloadRecord(storage)
  const isFree = isSamePair(stored, pair) && stored?.attemptCount === 0
  return isFree ? writeTabReloadRecord(pair, 1, storage) : null
}

export function clearTabReloadRecord(storage: KeptValues = tabValues): void {
  storage.remove(TAB_KEY)
}
