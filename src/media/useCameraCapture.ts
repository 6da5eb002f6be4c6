import { isNative } from '@/core/platform'

import type { CaptureSource } from './devicePickers'
import { pickImageFile } from './pickers'

export interface CaptureOptions {
  source?: CaptureSource
  /** JPEG quality in percent for photos taken by the native camera; chosen files aren't changed. */
  quality?: number
}

export function useCameraCapture() {
  return {
    async capture({ source = 'prompt', quality = 90 }: CaptureOptions = {}): Promise<File | null> {
      if (!isNative()) return pickImageFile(source)
      const { takePhoto } = await import('./devicePickers')
      return takePhoto(source, quality)
    },
  }
}
