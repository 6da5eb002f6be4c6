import { tabValues } from '@/core/webStorage'

const MARKER_KEY = 'palvano:bootstrap-recovery'
const MARKER_LIFETIME = 15_000
export const RECOVERY_REASONS = ['chunk-error', 'preload-error', 'service-worker-update'] as const

export type RecoveryReason = (typeof RECOVERY_REASONS)[number]

interface BootstrapRecoveryMarker {
  reason: RecoveryReason
  startedAt: number
}

let isScheduled = false

function parseMarker(text: string): BootstrapRecoveryMarker | null {
  try {
    const { reason, startedAt } = JSON.parse(text)
    const age = Date.now() - startedAt
    return RECOVERY_REASONS.includes(reason) && age >= 0 && age <= MARKER_LIFETIME
      ? { reason, startedAt }
      : null
  } catch {
    return null
  }
}

export function readBootstrapRecoveryMarker(): BootstrapRecoveryMarker | null {
  const text = tabValues.read(MARKER_KEY)
  const marker = text === null ? null : parseMarker(text)
  if (text !== null && !marker) tabValues.remove(MARKER_KEY)
  return marker
}

/**
 * Reloads once. If the marker of an earlier reload is still there, another one wouldn't help. Without
 * tab storage it never reloads, to rule out a loop.
 */
export function scheduleBootstrapReload(reason: RecoveryReason, reload: () => void): boolean {
  if (isScheduled || readBootstrapRecoveryMarker()) return false
  const marker = JSON.stringify({ reason, startedAt: Date.now() })
  if (!tabValues.write(MARKER_KEY, marker)) return false
  isScheduled = true
  reload()
  return true
}

/** Called when the published release is running, so that a later failure may reload again. */
export const clearBootstrapRecoveryMarker = (): void => tabValues.remove(MARKER_KEY)

interface RecoveryHandler {
  isRecoveryPending: () => boolean
  /** `reload` opens the section by loading the page again. */
  recoverSection: (reload: () => void) => void
}

let handler: RecoveryHandler | undefined

/**
 * Set by the recovery code, which is loaded when the page is idle. Until then a reload is the only remedy.
 */
export function setRecoveryHandler(next: RecoveryHandler): void {
  handler = next
}

export const getRecoveryHandler = (): RecoveryHandler | undefined => handler

/** Whether the page is about to be reloaded. */
export const isRecoveryPending = (): boolean => isScheduled || handler?.isRecoveryPending() === true
