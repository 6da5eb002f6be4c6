import { shallowRef } from 'vue'

import { isNative } from '@/core/platform'

/**
 * The recorded exercises whose videos are still to follow, by the place of their drafts. Only a shell
 * keeps films that could not be sent.
 */
export const lateVideos = shallowRef<readonly string[]>([])

/** The exercise is recorded, whatever became of its videos. */
export function letVideosFollow(place: string | undefined): void {
  if (!place || !isNative()) return
  import('./native/lateVideos')
    .then(({ markLate }) => markLate(place))
    .catch((error: unknown) => console.warn('[workout] videos stay behind:', error))
}
