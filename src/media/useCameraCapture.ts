/*
 * Gets one photo: through a file picker in browsers, and in native shells through `takePhoto`,
 * whose module is loaded only when a capture is asked for there.
 */
import { isNative } from '@/core/platform'

import type { CaptureSource, PhotoOptions } from './devicePickers'
import { pickImageFile } from './pickers'

export interface CaptureOptions extends PhotoOptions {
  source?: CaptureSource
}

export function useCameraCapture() {
  return {
    async capture({ source = 'prompt', ...options }: CaptureOptions = {}): Promise<File | null> {
      if (!isNative()) return pickImageFile(source)
      const { takePhoto } = await import('./devicePickers')
      return takePhoto(source, options)
    },
  }
}
