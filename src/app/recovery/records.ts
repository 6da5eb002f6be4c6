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

/** How far this browser has come on its way to another release; all tabs share it. */
export interface PwaBuildRecoveryEpoch extends BuildPair {
  version: 1
  reason: RecoveryReason
  phase: RecoveryPhase
  activationAttemptCount: number
  /** Reloads that nobody asked for: one for each release. */
  attemptCount: number
  startedAt: number
  updatedAt: number
}

/** Allows a tab one such reload between the same two releases. */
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

/** The stored text, by which tabs tell whether they see the same. */
export const readEpochText = (): string => deviceValues.read(EPOCH_KEY) ?? ''

export const isEpochKey = (key: string | null): boolean => key === null || key === EPOCH_KEY

export function readBuildRecoveryEpoch(): PwaBuildRecoveryEpoch | null {
  const record = parseRecord(readEpochText())
  return record && isEpoch(record) ? (record as unknown as PwaBuildRecoveryEpoch) : null
}

/** Gives what is stored then: none where nothing can be remembered. */
function writeBuildRecoveryEpoch(epoch: PwaBuildRecoveryEpoch): PwaBuildRecoveryEpoch | null {
  const text = JSON.stringify(epoch)
  deviceValues.write(EPOCH_KEY, text)
  return readEpochText() === text ? epoch : null
}

/** A recovery to the same release goes on with its counts, wherever it began. */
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

/** Only the first of all tabs and page loads gets it: what does not help once may never help. */
export const markEpochReloadRequested = (epoch: PwaBuildRecoveryEpoch) =>
  changeEpoch(epoch, ({ attemptCount }) =>
    attemptCount < 1 ? { phase: 'reload-requested', attemptCount: attemptCount + 1 } : null,
  )

/** For a recovery that came to nothing, unless another tab goes on with it. */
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

/** Gives none where the tab can't remember that it was reloaded. */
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
