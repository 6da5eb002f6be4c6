import type { QueryClient } from '@tanstack/vue-query'
import { shallowRef } from 'vue'

import { isNative } from '@/core/platform'
import { deviceValues } from '@/core/webStorage'

/** Draft keys of recorded exercises whose videos are still to be uploaded. */
export const lateVideos = shallowRef<readonly string[]>([])

/** Set while any video waits for its upload; without it the start needn't load the uploader. */
const MARK = 'palvano:late-videos'

export function markLateVideos(areThere: boolean): void {
  if (areThere) deviceValues.write(MARK, '1')
  else deviceValues.remove(MARK)
}

let queryClient: QueryClient | undefined

const startSending = async (): Promise<void> =>
  queryClient && (await import('./sendLateVideos')).startLateVideos(queryClient)

/** When the script can't be loaded (no connection), the next start tries again. */
export function startLateVideosWhenWanted(client: QueryClient): void {
  queryClient = client
  if (isNative() || deviceValues.read(MARK) !== null) startSending().catch(() => undefined)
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
