import { isRecord } from '@/core/isRecord'

import { isBuildId } from './buildId'

const ANSWER_TIME = 1500
const POLL_INTERVAL = 100

/** Repeats `look` until it finds something or the time is over. */
export async function poll<Found>(
  look: () => Promise<Found | undefined>,
  milliseconds: number,
): Promise<Found | undefined> {
  const deadline = Date.now() + milliseconds
  let found = await look()
  while (found === undefined && Date.now() < deadline) {
    await new Promise((resolve) => setTimeout(resolve, POLL_INTERVAL))
    found = await look()
  }
  return found
}

/** Asks a worker for its release, since the build id in its URL may be another one. */
export function readWorkerBuildId(
  worker: ServiceWorker | null | undefined,
): Promise<string | null> {
  if (!worker) return Promise.resolve(null)
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    const settle = (answer: unknown): void => {
      clearTimeout(timer)
      port1.close()
      resolve(isRecord(answer) && isBuildId(answer.buildId) ? answer.buildId : null)
    }
    const timer = setTimeout(settle, ANSWER_TIME)
    port1.addEventListener('message', ({ data }) => settle(data), { once: true })
    port1.start()
    try {
      worker.postMessage({ type: 'GET_BUILD_ID' }, [port2])
    } catch {
      settle(null)
    }
  })
}

/** Resolves to the worker's next state after `state`, however long that takes. */
export function leaveState(
  worker: ServiceWorker,
  state: ServiceWorkerState,
): Promise<ServiceWorkerState> {
  return new Promise((resolve) => {
    const listening = new AbortController()
    const check = (): void => {
      if (worker.state === state) return
      listening.abort()
      resolve(worker.state)
    }
    worker.addEventListener('statechange', check, { signal: listening.signal })
    check()
  })
}

/**
 * Activates a waiting worker; false if it was discarded. The browser delays this while the active worker is
 * still answering a request, for minutes with a large file on a slow connection.
 */
export async function requestSkipWaiting(worker: ServiceWorker): Promise<boolean> {
  try {
    // oxlint-disable-next-line unicorn/require-post-message-target-origin -- workers have no such parameter
    worker.postMessage({ type: 'SKIP_WAITING' })
  } catch {
    return false
  }
  return (await leaveState(worker, 'installed')) !== 'redundant'
}

export const versionedWorkerUrl = (buildId: string): string =>
  `/sw.js?build=${encodeURIComponent(buildId)}`

export function isVersionedWorkerFor(
  worker: ServiceWorker | null | undefined,
  buildId: string,
): worker is ServiceWorker {
  if (!worker) return false
  const { pathname, searchParams } = new URL(worker.scriptURL, location.origin)
  return pathname === '/sw.js' && searchParams.get('build') === buildId
}
