import { isRecord } from '@/core/isRecord'

import { isBuildId } from './buildId'

const TIMEOUT = 5000
const NO_STORE = /(?:^|,)\s*no-store\s*(?:,|$)/i

export interface ReleaseMarker {
  buildId: string
  /** Any other answer may be an old one, and proves nothing. */
  noStore: boolean
}

/** Asks the server which release it publishes now. */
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
    return null // it is asked again later
  }
}

/** The release that the server publishes, where the answer proves it. */
export async function readPublishedBuildId(runningBuildId: string): Promise<string | null> {
  const marker = await fetchReleaseMarker(runningBuildId)
  return marker?.noStore ? marker.buildId : null
}
