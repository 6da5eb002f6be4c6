import { shallowRef } from 'vue'

import type { KeptFile } from '@/core/uploads/keptFiles'
import { deviceValues } from '@/core/webStorage'

/** The signed-in person's videos of recorded exercises that are still to be uploaded. */
export const lateVideos = shallowRef<readonly KeptFile[]>([])

/** Set while any video waits for its upload; without it the start needn't load the uploader. */
const MARK = 'palvano:late-videos'

export const areVideosLate = (): boolean => deviceValues.read(MARK) !== null

export function markLateVideos(areThere: boolean): void {
  if (areThere) deviceValues.write(MARK, '1')
  else deviceValues.remove(MARK)
}
