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
 * Reloads at most once for each page, and not again right after such a reload: what is still
 * missing then will not come by reloading. Without a storage to remember it in, never.
 */
export function scheduleBootstrapReload(reason: RecoveryReason, reload: () => void): boolean {
  if (isScheduled || readBootstrapRecoveryMarker()) return false
  const marker = JSON.stringify({ reason, startedAt: Date.now() })
  if (!tabValues.write(MARKER_KEY, marker)) return false
  isScheduled = true
  reload()
  return true
}

/** The release that it was to bring has come. */
export const clearBootstrapRecoveryMarker = (): void => tabValues.remove(MARKER_KEY)

interface RecoveryHandler {
  isRecoveryPending: () => boolean
  /** Gets a reload that leads to the section. */
  recoverSection: (reload: () => void) => void
}

let handler: RecoveryHandler | undefined

/** Once the page is idle, there is one who knows more than to reload. */
export function setRecoveryHandler(next: RecoveryHandler): void {
  handler = next
}

export const getRecoveryHandler = (): RecoveryHandler | undefined => handler

/** The page is about to be replaced. */
export const isRecoveryPending = (): boolean => isScheduled || handler?.isRecoveryPending() === true
