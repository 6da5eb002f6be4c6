import { parseRecord } from '@/core/isRecord'

/** A cache, since page and push worker have no simpler common storage. */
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
 * Makes the push worker ignore this timer's signals up to this revision, as pushes already sent can't be
 * recalled.
 */
export async function writeRestTimerSuppression(state: RestTimerState): Promise<void> {
  const { timerId, revision } = state
  try {
    const cache = await caches.open(CACHE)
    const entry = JSON.stringify({ revision, expiresAt: Date.now() + LIFE })
    await cache.put(addressOf(timerId), new Response(entry))
    await (swept ??= removeExpired(cache)) // only once per page
  } catch {
    // Not critical: the service also gets the new revision, usually before it sends the push.
  }
}

/** Whether the rest timer was changed after this signal was scheduled. */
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
