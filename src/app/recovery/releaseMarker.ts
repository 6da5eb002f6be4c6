import { isRecord } from '@/core/isRecord'

import { isBuildId } from './buildId'

const TIMEOUT = 5000
const NO_STORE = /(?:^|,)\s*no-store\s*(?:,|$)/i

export interface ReleaseMarker {
  buildId: string
  /** Only answers with `no-store` prove the current release; others may come from a cache. */
  noStore: boolean
}

/** Asks the server for the release that it publishes now. */
export async function fetchReleaseMarker(runningBuildId: string): Promise<ReleaseMarker | null> {
  try {
    const response = await fetch(`/release.json?running=${encodeURIComponent(runningBuildId)}`, {
      cache: 'no-store',
      credentials: 'same-origin',
      headers: { 'Cache-Control': 'no-cache' },
      signal: AbortSignal.timeout(TIMEOUT),
    })
    const body: unknown = response.ok ? await response.json() : null
    if (!isRecord(body) || !isBuildId(body.buildId)) return null
    const noStore = NO_STORE.test(response.headers.get('Cache-Control') ?? '')
    return { buildId: body.buildId, noStore }
  } catch {
    return null // the next check asks again
  }
}

/** The published release; null if the answer may be outdated. */
export async function readPublishedBuildId(runningBuildId: string): Promise<string | null> {
  const marker = await fetchReleaseMarker(runningBuildId)
  return marker?.noStore ? marker.buildId : null
}
