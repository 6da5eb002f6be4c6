import { isNative } from '@/core/platform'

import { pickImageFile, type CaptureSource } from './pickers'

export interface CaptureOptions {
  source?: CaptureSource
  /** In percent, of a photo that the application takes itself; a chosen file stays as it is. */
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
