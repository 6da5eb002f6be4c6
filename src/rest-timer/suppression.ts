import { parseRecord } from '@/core/isRecord'

const CACHE = 'palvano-rest-timer-suppression-v1'
const LIFE = 24 * 60 * 60 * 1000

const addressOf = (timerId: string): string =>
  `${location.origin}/__rest-timer-suppression/${encodeURIComponent(timerId)}`

let swept: Promise<void> | undefined

async function removeExpired(cache: Cache): Promise<void> {
  for (const request of await cache.keys()) {
    const entry = parseRecord((await (await cache.match(request))?.text()) ?? null)
    if (Number(entry?.expiresAt) > Date.now()) continue
    await cache.delete(request)
  }
}

/**
 * Tells the push worker that signals of this timer up to this revision are no longer wanted: one that
 * is on its way can't be called back.
 */
export async function writeRestTimerSuppression({
  timerId,
  revision,
}: {
  timerId: string
  revision: number
}): Promise<void> {
  try {
    const cache = await caches.open(CACHE)
    await cache.put(addressOf(timerId), Response.json({ revision, expiresAt: Date.now() + LIFE }))
    await (swept ??= removeExpired(cache)) // once for each page is enough
  } catch {
    // The service is told too, and as a rule in time.
  }
}
