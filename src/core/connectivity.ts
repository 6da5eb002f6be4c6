import { onlineManager } from '@tanstack/vue-query'
import { readonly, ref, type Ref } from 'vue'

import { getAppConfig, getAppConfigSource } from './config'
import { isOutageStatus } from './errors'

/** "server-degraded": the network works, the service does not answer. */
export type ConnectivityStatus = 'online' | 'offline' | 'server-degraded'

const PROBE_DELAYS = [250, 1000, 3000, 10_000, 30_000]
const PROBE_TIMEOUT = 3000

const status = ref<ConnectivityStatus>('online')
const reconnectCallbacks = new Set<() => void>()

/** Evidence that outweighs the browser's own flag, which errs on some networks. */
let networkConfirmed = false
let serverDegraded = false
let probeFailures = 0
let probeTimer: ReturnType<typeof setTimeout> | undefined
let pendingProbe: Promise<boolean> | null = null
let listening = false

const isBrowserOnline = (): boolean => typeof navigator === 'undefined' || navigator.onLine

function deriveStatus(): ConnectivityStatus {
  if (!isBrowserOnline() && !networkConfirmed) return 'offline'
  return serverDegraded ? 'server-degraded' : 'online'
}

function recompute(): void {
  const previous = status.value
  status.value = deriveStatus()
  onlineManager.setOnline(status.value === 'online')
  if (previous === 'online' || status.value !== 'online') return
  for (const callback of reconnectCallbacks) {
    try {
      callback()
    } catch (error) {
      reportError(error) // neither the others nor the request that noticed may suffer
    }
  }
}

function cancelProbeTimer(): void {
  clearTimeout(probeTimer)
  probeTimer = undefined
}

function getBackOffDelay(): number {
  const delay = PROBE_DELAYS[probeFailures] ?? 30_000
  return Math.round(delay * (0.8 + Math.random() * 0.4))
}

function startProbeTimer(delay: number): void {
  if (probeTimer !== undefined || pendingProbe || !serverDegraded || !isBrowserOnline()) return
  probeTimer = setTimeout(() => {
    probeTimer = undefined
    void probeServer()
  }, delay)
}

/** A fresh sign of life does not wait for the end of a long back-off. */
function probeSoon(): void {
  cancelProbeTimer()
  startProbeTimer(0)
}

async function askServer(): Promise<boolean> {
  const base = getAppConfigSource() ? getAppConfig().apiUrl : '/api/v1.0'
  try {
    const response = await fetch(`${base.replace(/\/$/, '')}/auth/permissions`, {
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
  const healthy = await askServer()
  pendingProbe = null
  if (healthy) {
    markServerHealthy()
  } else {
    probeFailures += 1
    markServerDegraded()
  }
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

/** The service answered. */
export function markServerHealthy(): void {
  networkConfirmed = true
  serverDegraded = false
  probeFailures = 0
  cancelProbeTimer()
  recompute()
}

/** The service did not answer usefully. */
export function markServerDegraded(): void {
  networkConfirmed = false
  serverDegraded = true
  recompute()
  startProbeTimer(getBackOffDelay())
}

/** The network works; whether the service does is not known. */
export function markReachable(): void {
  networkConfirmed = true
  recompute()
  if (serverDegraded) probeSoon()
}

export function clearReachable(): void {
  networkConfirmed = false
  recompute()
}

function handleOnline(): void {
  if (!networkConfirmed) serverDegraded = true // until the service has answered
  recompute()
  probeSoon()
}

function handleOffline(): void {
  cancelProbeTimer()
  clearReachable()
}

function handleVisibilityChange(): void {
  if (document.visibilityState !== 'visible') return
  const isBack = status.value === 'offline' && isBrowserOnline() && !networkConfirmed
  if (isBack) serverDegraded = true
  recompute()
  probeSoon()
}

function listen(): void {
  if (listening || typeof window === 'undefined') return
  listening = true
  onlineManager.setEventListener(() => undefined) // its own listeners would report a degraded server as online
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

export function isConnectivityImpaired(): boolean {
  return deriveStatus() !== 'online'
}

export function isOffline(): boolean {
  return deriveStatus() === 'offline'
}
