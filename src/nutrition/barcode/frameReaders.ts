import { createPlatformDetector } from './platformDetector'

/** Returns the texts of all codes in the video's current frame. */
type ReadFrame = (video: HTMLVideoElement, attempt: number) => Promise<string[]>

export interface FrameReader {
  source: string
  camera: MediaTrackConstraints
  /** The least number of milliseconds between the starts of two attempts. */
  pause: number
  open: (signal: AbortSignal) => Promise<ReadFrame>
}

export const detectorReader: FrameReader = {
  source: 'native-barcodedetector',
  camera: { facingMode: 'environment' },
  pause: 0,
  async open() {
    const formats = ['ean_8', 'ean_13', 'upc_a', 'upc_e', 'itf', 'code_128']
    const detector = createPlatformDetector(formats)
    return async (video) => {
      const codes = await detector?.detect(video)
      return codes?.map(({ rawValue }) => rawValue) ?? []
    }
  },
}

/** The area of the frame to read. People hold the code in the middle, and a small area is read faster. */
export function computeScanRegion(width: number, height: number, mode: 'band' | 'full') {
  if (mode === 'full') return { sx: 0, sy: 0, sw: width, sh: height }
  const sw = Math.round(width * 0.9)
  const sh = Math.round(height * 0.45)
  return { sx: Math.floor((width - sw) / 2), sy: Math.floor((height - sh) / 2), sw, sh }
}

export const wasmReader: FrameReader = {
  source: 'wasm-barcode-decoder',
  camera: { facingMode: 'environment', width: { ideal: 1920 }, height: { ideal: 1080 } },
  pause: 66,
  async open(signal) {
    const { decodeRetailBarcode, prepareDecoder } = await import('./decoder')
    await prepareDecoder()
    const canvas = document.createElement('canvas')
    const context = canvas.getContext('2d', { willReadFrequently: true })
    if (!context) throw new Error('Canvas unavailable')
    // Frees the canvas memory at once: iPhones limit it and collect it late.
    signal.addEventListener('abort', () => (canvas.width = canvas.height = 0))

    return async (video, attempt) => {
      const mode = attempt % 4 === 0 ? 'full' : 'band'
      const { sx, sy, sw, sh } = computeScanRegion(video.videoWidth, video.videoHeight, mode)
      // Setting a canvas size reallocates the canvas, even if the size is the same.
      if (canvas.width !== sw) canvas.width = sw
      if (canvas.height !== sh) canvas.height = sh
      context.drawImage(video, sx, sy, sw, sh, 0, 0, sw, sh)
      const code = await decodeRetailBarcode(context.getImageData(0, 0, sw, sh))
      return code ? [code.text] : []
    }
  },
}
