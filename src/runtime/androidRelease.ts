import { useQuery } from '@tanstack/vue-query'

import { settings } from '@/core/settings'
import type { AndroidReleaseManifest } from '@/domain/androidRelease'

const ANSWER_LIMIT = 5000
const FIVE_MINUTES = 300_000
const HALF_AN_HOUR = 1_800_000

export async function fetchReleaseManifest(signal: AbortSignal): Promise<AndroidReleaseManifest> {
  const deadline = new AbortController()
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
  return response.json()
}

export const useAndroidRelease = () =>
  useQuery({
    queryKey: ['android-release-manifest'],
    queryFn: ({ signal }) => fetchReleaseManifest(signal),
    staleTime: FIVE_MINUTES,
    gcTime: HALF_AN_HOUR,
    retry: 1,
    // Without a connection the card says so at once, and comes back with it.
    networkMode: 'always',
    refetchOnReconnect: true,
  })

export const formatReleaseSize = (bytes: number): string => `${(bytes / 1024 / 1024).toFixed(1)} МБ`

const dateFormat = new Intl.DateTimeFormat('ru-RU', {
  day: 'numeric',
  month: 'long',
  year: 'numeric',
})

export function formatReleaseDate(value: string): string {
  const date = new Date(value)
  return Number.isNaN(date.getTime()) ? value : dateFormat.format(date)
}
