import { isRecord } from '@/core/isRecord'

import { isBuildId } from './buildId'

const ANSWER_TIME = 1500
const POLL_INTERVAL = 100

/** Looks again and again until something is found, or the time is over. */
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

/** Asks a worker which release it serves: its address may name another one. */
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

/** Answers with the first thing that `look` finds, now or after one of the events; else with none. */
export function waitUntil<Found>(
  look: () => Found | undefined,
  events: readonly (readonly [EventTarget, string])[],
  milliseconds?: number,
): Promise<Found | undefined> {
  return new Promise((resolve) => {
    const listening = new AbortController()
    const settle = (found?: Found): void => {
      listening.abort()
      clearTimeout(timer)
      resolve(found)
    }
    const check = (): void => {
      const found = look()
      if (found !== undefined) settle(found)
    }
    const timer = milliseconds === undefined ? undefined : setTimeout(settle, milliseconds)
    for (const [target, name] of events) {
      target.addEventListener(name, check, { signal: listening.signal })
    }
    check()
  })
}

/** Tells whether a worker that waits began to work. */
export async function requestSkipWaiting(worker: ServiceWorker): Promise<boolean> {
  try {
    // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a worker has none
    worker.postMessage({ type: 'SKIP_WAITING' })
  } catch {
    return false
  }
  const look = (): boolean | undefined =>
    worker.state === 'installed' ? undefined : worker.state !== 'redundant'
  return (await waitUntil(look, [[worker, 'statechange']], ANSWER_TIME)) ?? false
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
