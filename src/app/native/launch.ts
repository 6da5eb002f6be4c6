/*
 * Finds out whether the page started with a new native process or was reloaded within a running
 * one, and reports it. The shell's answer is validated first, then its launch id is compared with
 * the one stored on the device, and the resulting kind decides what the report contains.
 * Classifying also stores the id, so it may happen only once per page start.
 */
import { isRecord } from '@/core/isRecord'
import { reportOperationalEvent, type ClientOperationalEvent } from '@/core/operationalEvents'
import { deviceValues } from '@/core/webStorage'

import type { RestoredRoute } from './lastRoute'

const LAUNCH_ID_KEY = 'palvano.native.jsLaunchId.v1'

/**
 * Maps the shell's values to reported reasons; its keys are also the list of values that
 * isLaunchInfo accepts.
 */
const EXIT_REASONS = {
  none: 'none',
  clean: 'previous_exit_clean',
  background: 'previous_exit_background',
  foreground: 'previous_exit_foreground',
}

export interface NativeLaunchInfo {
  /** Unique for each start of the native process. */
  launchId: string
  /** How the previous process ended. */
  previousExit: keyof typeof EXIT_REASONS
  processUptimeMs: number
  previousStateAgeMs?: number
}

function isLaunchInfo(info: unknown): info is NativeLaunchInfo {
  if (!isRecord(info)) return false
  const { launchId, previousExit, processUptimeMs } = info
  // hasOwn rather than in, which would also accept inherited names such as toString.
  const isKnownExit = typeof previousExit === 'string' && Object.hasOwn(EXIT_REASONS, previousExit)
  const hasId = typeof launchId === 'string' && launchId !== ''
  return hasId && isKnownExit && typeof processUptimeMs === 'number'
}

/** Undefined for older shells, which don't have this information. */
export async function readNativeLaunchInfo(
  ask: () => Promise<unknown>,
): Promise<NativeLaunchInfo | undefined> {
  // A failed call ends like an invalid answer: undefined.
  const info = await ask().catch(() => undefined)
  return isLaunchInfo(info) ? info : undefined
}

type LaunchKind = 'cold_launch' | 'webview_reload'

/** Distinguishes a new process from a reload of the web view in the same process. */
export function classifyNativeLaunch({ launchId }: NativeLaunchInfo): LaunchKind {
  // Read before the write below, which would make every launch look like a reload.
  const isReload = deviceValues.read(LAUNCH_ID_KEY) === launchId
  deviceValues.write(LAUNCH_ID_KEY, launchId)
  return isReload ? 'webview_reload' : 'cold_launch'
}

const report = (event: Omit<ClientOperationalEvent, 'trigger' | 'attemptCount'>): void =>
  reportOperationalEvent({ ...event, trigger: 'bootstrap', attemptCount: 1 })

export function reportNativeLaunch(
  info: NativeLaunchInfo,
  kind: LaunchKind,
  restored: RestoredRoute | null,
): void {
  const isCold = kind === 'cold_launch'
  // After a reload no process has ended, so the reason is none and the duration is the process's
  // uptime. A cold launch reports the age of the previous state, if known.
  report({
    eventType: 'native_launch',
    result: kind,
    reason: isCold ? EXIT_REASONS[info.previousExit] : 'none',
    durationMs: isCold ? info.previousStateAgeMs : info.processUptimeMs,
  })
  if (!restored) return
  report({
    eventType: 'navigation_restored',
    result: 'restored',
    reason: 'none',
    durationMs: restored.ageMs,
  })
}
