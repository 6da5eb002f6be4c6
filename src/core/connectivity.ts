import { onlineManager } from '@tanstack/vue-query'
import { readonly, ref, type Ref } from 'vue'

import { getApiUrl } from './config'
import { isOutageStatus } from './errors'

/** "server-degraded": the network works, the service does not answer. */
export type ConnectivityStatus = 'online' | 'offline' | 'server-degraded'

const RETRY_DELAYS = [250, 1000, 3000, 10_000, 30_000]
/** The same time as other requests have, so that a slow connection isn't taken for an outage. */
const PROBE_TIMEOUT = 10_000

const status = ref<ConnectivityStatus>('online')
const reconnectCallbacks = new Set<() => void>()

/** A request has succeeded. Outweighs `navigator.onLine`, which is wrong on some networks. */
let networkConfirmed = false
/** "doubtful": a single request has failed, and a probe will tell whether the service is down. */
let service: 'healthy' | 'doubtful' | 'degraded' = 'healthy'
let wasImpaired = false
/**
 * Probes since the last answered request. Probes themselves don't reset it: they may succeed while requests
 * fail.
 */
let probeCount = 0
let probeTimer: ReturnType<typeof setTimeout> | undefined
let pendingProbe: Promise<boolean> | null = null
let listening = false

const isBrowserOnline = (): boolean => typeof navigator === 'undefined' || navigator.onLine

function deriveStatus(): ConnectivityStatus {
  if (!isBrowserOnline() && !networkConfirmed) return 'offline'
  return service === 'degraded' ? 'server-degraded' : 'online'
}

export function isConnectivityImpaired(): boolean {
  return service !== 'healthy' || deriveStatus() !== 'online'
}

function recompute(): void {
  status.value = deriveStatus()
  onlineManager.setOnline(status.value === 'online')
  const isBack = wasImpaired && !isConnectivityImpaired()
  wasImpaired = isConnectivityImpaired()
  if (!isBack) return
  for (const callback of reconnectCallbacks) {
    try {
      callback()
    } catch (error) {
      reportError(error) // the other callbacks still have to run
    }
  }
}

function cancelProbeTimer(): void {
  clearTimeout(probeTimer)
  probeTimer = undefined
}

/** Milliseconds to wait after so many failures in a row. */
export function getRetryDelay(failures: number): number {
  const delay = RETRY_DELAYS[failures] ?? 30_000
  return Math.round(delay * (0.8 + Math.random() * 0.4))
}

function startProbeTimer(delay = getRetryDelay(probeCount)): void {
  const isBusy = probeTimer !== undefined || pendingProbe
  if (isBusy || service === 'healthy' || !isBrowserOnline()) return
  probeTimer = setTimeout(() => {
    probeTimer = undefined
    void probeServer()
  }, delay)
}

/** Probes now instead of waiting for the end of a long back-off. */
function probeSoon(): void {
  cancelProbeTimer()
  startProbeTimer(0)
}

async function askServer(): Promise<boolean> {
  try {
    const response = await fetch(`${getApiUrl()}/auth/permissions`, {
      cache: 'no-store',
      credentials: 'omit',
      headers: { Accept: 'application/json' },
      signal: AbortSignal.timeout(PROBE_TIMEOUT),
    })
    return !isOutageStatus(response.status)
  } catch {
    return false
  }
}

async function runProbe(): Promise<boolean> {
  probeCount += 1
  const healthy = (await askServer()) || probeCount === 0 // reset by a request that was answered meanwhile
  pendingProbe = null
  if (healthy) trustServer()
  else if (isBrowserOnline()) markServerDegraded()
  else waitForSignOfLife() // offline: the service isn't to blame
  return healthy
}

export async function probeServer(force = false): Promise<boolean> {
  if (pendingProbe) return pendingProbe
  if (!force && !isBrowserOnline()) {
    recompute()
    return false
  }
  cancelProbeTimer()
  pendingProbe = runProbe()
  return pendingProbe
}

function trustServer(): void {
  networkConfirmed = true
  service = 'healthy'
  cancelProbeTimer()
  recompute()
}

/** Call this when the service has answered a request. */
export function markServerHealthy(): void {
  probeCount = 0
  trustServer()
}

function waitForSignOfLife(): void {
  if (service === 'healthy') service = 'doubtful'
  recompute()
}

/**
 * Call this when a request got no useful answer. A probe then finds out whether the whole service is down.
 */
export function doubtServer(): void {
  networkConfirmed = false
  waitForSignOfLife()
  startProbeTimer()
}

/** Call this when the service is known to be down. */
export function markServerDegraded(): void {
  networkConfirmed = false
  service = 'degraded'
  recompute()
  startProbeTimer()
}

/** Call this when another server has answered: the network works, the service may not. */
export function markReachable(): void {
  networkConfirmed = true
  recompute()
  probeSoon()
}

export function clearReachable(): void {
  networkConfirmed = false
  recompute()
}

/** The browser reports a connection. Only an answer of the service proves that requests work again. */
function handleOnline(): void {
  if (networkConfirmed) recompute()
  else waitForSignOfLife()
  probeSoon()
}

function handleOffline(): void {
  cancelProbeTimer()
  clearReachable()
}

function handleVisibilityChange(): void {
  if (document.visibilityState !== 'visible') return
  if (status.value === 'offline' && isBrowserOnline()) return handleOnline()
  recompute()
  probeSoon()
}

function listen(): void {
  if (listening || typeof window === 'undefined') return
  listening = true
  onlineManager.setEventListener(() => undefined) // else the library sets "online" by itself
  window.addEventListener('online', handleOnline)
  window.addEventListener('offline', handleOffline)
  document.addEventListener('visibilitychange', handleVisibilityChange)
}

export interface Connectivity {
  status: Readonly<Ref<ConnectivityStatus>>
  /** Returns the function that unregisters the callback. */
  onReconnect: (callback: () => void) => () => void
  /** Resolves true when the service answered. */
  retryNow: () => Promise<boolean>
}

function onReconnect(callback: () => void): () => void {
  reconnectCallbacks.add(callback)
  return () => void reconnectCallbacks.delete(callback)
}

export function useConnectivity(): Connectivity {
  listen()
  recompute()
  return { status: readonly(status), onReconnect, retryNow: () => probeServer(true) }
}

export function isOffline(): boolean {
  return deriveStatus() === 'offline'
}
