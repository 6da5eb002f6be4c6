import type { QueryClient } from '@tanstack/vue-query'

import { isNative } from '@/core/platform'

import { areVideosLate } from './lateVideos'

let queryClient: QueryClient | undefined

const startSending = async (): Promise<void> =>
  queryClient && (await import('./sendLateVideos')).startLateVideos(queryClient)

/** When the script can't be loaded (no connection), the next start tries again. */
export function startLateVideosWhenWanted(client: QueryClient): void {
  queryClient = client
  if (isNative() || areVideosLate()) startSending().catch(() => undefined)
}

async function follow(place: string): Promise<void> {
  const { markLate } = await import('./sendLateVideos')
  if (await markLate(place)) await startSending()
}

/** Called when an exercise is recorded: videos not uploaded yet join its result later. */
export function letVideosFollow(place: string | undefined): void {
  if (!place) return
  follow(place).catch((error: unknown) => console.warn('[workout] videos stay behind:', error))
}
