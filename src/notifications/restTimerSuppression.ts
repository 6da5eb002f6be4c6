import { parseRecord } from '@/core/isRecord'

/** Both the rest timer and the push worker read it, and a worker has no other storage in common. */
const CACHE = 'palvano-rest-timer-suppression-v1'
const LIFE = 24 * 60 * 60 * 1000

interface RestTimerState {
  timerId: string
  revision: number
}

const addressOf = (timerId: string): string =>
  `${location.origin}/__rest-timer-suppression/${encodeURIComponent(timerId)}`

const readEntry = async (entry: Response | undefined) => parseRecord((await entry?.text()) ?? null)

const isAlive = (entry: Record<string, unknown> | null): boolean =>
  Number(entry?.expiresAt) > Date.now()

let swept: Promise<void> | undefined

async function removeExpired(cache: Cache): Promise<void> {
  for (const request of await cache.keys()) {
    if (isAlive(await readEntry(await cache.match(request)))) continue
    await cache.delete(request)
  }
}

/**
 * Tells the push worker that signals of this timer up to this revision are no longer wanted: one that
 * is on its way can't be called back.
 */
export async function writeRestTimerSuppression(state: RestTimerState): Promise<void> {
  const { timerId, revision } = state
  try {
    const cache = await caches.open(CACHE)
    const entry = JSON.stringify({ revision, expiresAt: Date.now() + LIFE })
    await cache.put(addressOf(timerId), new Response(entry))
    await (swept ??= removeExpired(cache)) // once for each page is enough
  } catch {
    // The service is told too, and as a rule in time.
  }
}

/** Whether the rest timer has moved on since this signal was ordered. */
export async function isRestTimerSuppressed(signal: RestTimerState): Promise<boolean> {
  const address = addressOf(signal.timerId)
  try {
    const entry = await readEntry(await caches.match(address, { cacheName: CACHE }))
    if (!entry) return false
    if (isAlive(entry)) return Number(entry.revision) >= signal.revision
    await (await caches.open(CACHE)).delete(address)
    return false
  } catch {
    return false
  }
}
