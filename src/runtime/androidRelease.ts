/*
 * Fetches the description of the latest Android release and prepares its version, size and date
 * for display. The query hook passes its abort signal to the fetch, which checks the HTTP status
 * and then the manifest itself; a failure at any of these steps rejects and leaves the query in
 * error after one retry. The version comparison and the formatters are pure and work on whatever
 * strings and numbers they are given.
 */
import { useQuery } from '@tanstack/vue-query'

import { parseLocalDate } from '@/core/dates'
import { createDateFormat } from '@/core/format'
import { settings } from '@/core/settings'
import type { AndroidReleaseManifest } from '@/domain/androidRelease'
import { toWebLink } from '@/ui/webLink'

const ANSWER_LIMIT = 5000
const FIVE_MINUTES = 300_000
const HALF_AN_HOUR = 1_800_000

/**
 * A missing manifest and one with an empty version are refused alike. A download address that
 * `toWebLink` turns down is replaced by the one from settings, so the result has a link even then.
 */
function readManifest(manifest: AndroidReleaseManifest | null): AndroidReleaseManifest {
  if (!manifest?.version) throw new Error('') // an empty message makes the card show its general text
  const downloadUrl = toWebLink(manifest.downloadUrl) ?? settings.latestApkUrl
  return { ...manifest, downloadUrl }
}

export async function fetchReleaseManifest(signal: AbortSignal): Promise<AndroidReleaseManifest> {
  const deadline = new AbortController()
  // The timer is cleared as soon as the fetch settles, so the five seconds limit the wait for a
  // response, not the reading of its body.
  const timer = setTimeout(
    () => deadline.abort(new DOMException('No answer in time', 'TimeoutError')),
    ANSWER_LIMIT,
  )
  const response = await fetch(settings.releaseManifestUrl, {
    cache: 'no-cache',
    credentials: 'omit',
    signal: AbortSignal.any([signal, deadline.signal]),
  }).finally(() => clearTimeout(timer))
  if (!response.ok) throw new Error(`Не удалось загрузить manifest.json (${response.status})`)
  // A body that isn't JSON becomes null and so ends in the same error as a manifest without a
  // version.
  return readManifest(await response.json().catch(() => null))
}

export const useAndroidRelease = () =>
  useQuery({
    queryKey: ['android-release-manifest'],
    queryFn: ({ signal }) => fetchReleaseManifest(signal),
    staleTime: FIVE_MINUTES,
    gcTime: HALF_AN_HOUR,
    retry: 1,
    // Offline, the request fails at once instead of waiting, and the card says so.
    networkMode: 'always',
    refetchOnReconnect: true,
  })

/**
 * Missing or non-numeric parts count as 0: "2.1-beta" gives [2, 1, 0].
 */
const readVersion = (version: string): number[] =>
  [0, 1, 2].map((place) => Number.parseInt(version.split(/[.-]/)[place] ?? '', 10) || 0)

/**
 * The first differing part decides. "1.10.0" against "1.9.3" gives the steps 0, 1, -3, so it is
 * newer, which comparing strings would deny. Equal versions have no such step and give false.
 */
export function isNewerVersion(candidate: string, current: string): boolean {
  const installed = readVersion(current)
  const steps = readVersion(candidate).map((part, place) => part - (installed[place] ?? 0))
  return (steps.find((step) => step !== 0) ?? 0) > 0
}

export const formatReleaseSize = (bytes: number): string => `${(bytes / 1024 / 1024).toFixed(1)} МБ`

const formatDate = createDateFormat({ day: 'numeric', month: 'long', year: 'numeric' })

/**
 * A date that can't be parsed is shown as it came.
 */
export function formatReleaseDate(value: string): string {
  return Number.isNaN(parseLocalDate(value).getTime()) ? value : formatDate(value)
}
