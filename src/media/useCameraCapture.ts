import { pickImageFile, type CaptureSource } from './pickers'

export interface CaptureOptions {
  source?: CaptureSource
  /** In percent, of a photo that the application takes itself; a chosen file stays as it is. */
  quality?: number
}

export function useCameraCapture() {
  return {
    capture: ({ source = 'prompt' }: CaptureOptions = {}): Promise<File | null> =>
      pickImageFile(source),
  }
}
