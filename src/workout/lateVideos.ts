import type { QueryClient } from '@tanstack/vue-query'
import { shallowRef } from 'vue'

import { isNative } from '@/core/platform'
import { deviceValues } from '@/core/webStorage'

/** The recorded exercises whose videos are still to follow, by the place of their drafts. */
export const lateVideos = shallowRef<readonly string[]>([])

/** There as long as a video of anybody is to follow: most people start without. */
const MARK = 'palvano:late-videos'

export function markLateVideos(areThere: boolean): void {
  if (areThere) deviceValues.write(MARK, '1')
  else deviceValues.remove(MARK)
}

let queryClient: QueryClient | undefined

const startSending = async (): Promise<void> =>
  queryClient && (await import('./sendLateVideos')).startLateVideos(queryClient)

/** Without a connection for its script, the next start goes on. */
export function startLateVideosWhenWanted(client: QueryClient): void {
  queryClient = client
  if (isNative() || deviceValues.read(MARK) !== null) startSending().catch(() => undefined)
}

async function follow(place: string): Promise<void> {
  const { markLate } = await import('./sendLateVideos')
  if (await markLate(place)) await startSending()
}

/** The exercise is recorded, whatever became of its videos. */
export function letVideosFollow(place: string | undefined): void {
  if (!place) return
  follow(place).catch((error: unknown) => console.warn('[workout] videos stay behind:', error))
}
