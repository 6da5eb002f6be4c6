/*
 * Checks that a build id is accepted only from a valid JSON answer that was sent with `no-store`.
 */
import { afterEach, expect, test, vi } from 'vitest'

import { readPublishedBuildId } from './releaseMarker'

afterEach(() => void vi.unstubAllGlobals())

// The directive counts in any letter case and beside others, but only as a whole word.
test.each([
  ['{"buildId":"two"}', 'private, No-Store', 'two'],
  ['{"buildId":"two"}', 'max-age=60', null],
  ['{"buildId":"two"}', 'no-store-x', null],
  ['{"buildId":""}', 'no-store', null],
  ['<!doctype html>', 'no-store', null],
])('%s with "%s" proves %s', async (body, caching, published) => {
  const answer = vi.fn<typeof fetch>(
    async () => new Response(body, { headers: { 'Cache-Control': caching } }),
  )
  vi.stubGlobal('fetch', answer)
  expect(await readPublishedBuildId('a b')).toBe(published)
  expect(answer.mock.calls[0]?.[0]).toBe('/release.json?running=a%20b')
})
