import { createPlatformDetector } from './platformDetector'

/** Gives the texts of codes in the picture that the video shows. */
type ReadFrame = (video: HTMLVideoElement, attempt: number) => Promise<string[]>

export interface FrameReader {
  source: string
  camera: MediaTrackConstraints
  /** Milliseconds between the starts of two attempts, at least. */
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

/** The part of a picture that is read: the band in its middle, or all of it. */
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
    // Phones have little memory for canvases and are slow to free it.
    signal.addEventListener('abort', () => (canvas.width = canvas.height = 0))

    return async (video, attempt) => {
      const mode = attempt % 4 === 0 ? 'full' : 'band'
      const { sx, sy, sw, sh } = computeScanRegion(video.videoWidth, video.videoHeight, mode)
      // Setting a size makes the canvas anew.
      if (canvas.width !== sw) canvas.width = sw
      if (canvas.height !== sh) canvas.height = sh
      context.drawImage(video, sx, sy, sw, sh, 0, 0, sw, sh)
      const code = await decodeRetailBarcode(context.getImageData(0, 0, sw, sh))
      return code ? [code.text] : []
    }
  },
}
