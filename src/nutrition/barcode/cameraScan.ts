/*
 * Turns a frame reader into a scan. The reader and the camera open side by side, then frames are
 * read one at a time until a valid code is found or the signal aborts. Losing the camera rejects
 * the whole race.
 */
import { isValidGtin } from '@/domain/gtin'

import { failWhenLost, nextFrame, openCamera } from './camera'
import type { FrameReader } from './frameReaders'
import type { BarcodeScanResult, Scan } from './scan'

/** Tries frame after frame until one contains a valid product code. */
export const createCameraScan =
  ({ source, camera, pause, open }: FrameReader): Scan =>
  async (signal, { videoElement: video, onProgress }) => {
    const startedAt = performance.now()
    onProgress({ source, attempts: 0 })
    const [read, stream] = await Promise.all([open(signal), openCamera(video, camera, signal)])

    async function readFrames(): Promise<BarcodeScanResult | null> {
      let readAt = -Infinity
      for (let attempts = 1; !signal.aborted; attempts += 1) {
        // With a pause of 66, a frame that comes 33 ms after the last attempt began is skipped.
        // `videoWidth` is 0 until the picture's size is known.
        do await nextFrame(video)
        while (!signal.aborted && (performance.now() - readAt < pause || !video.videoWidth))
        if (signal.aborted) break
        readAt = performance.now()
        onProgress({ source, attempts })
        // A failed read counts as a frame without codes, so the loop goes on.
        const codes = await read(video, attempts).catch(() => [])
        const rawValue = codes.find(isValidGtin)
        const elapsedMs = Math.round(performance.now() - startedAt)
        if (rawValue) return { rawValue, source, attempts, elapsedMs }
      }
      return null
    }
    return Promise.race([readFrames(), failWhenLost(stream)])
  }
