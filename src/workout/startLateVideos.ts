import type { QueryClient } from '@tanstack/vue-query'

import { isNative } from '@/core/platform'

import { areVideosLate } from './lateVideos'

/** When the script can't be loaded (no connection), the next start tries again. */
export function startLateVideosWhenWanted(queryClient: QueryClient): void {
  if (!isNative() && !areVideosLate()) return
  import('./sendLateVideos')
    .then(({ startLateVideos }) => startLateVideos(queryClient))
    .catch(() => undefined)
}
