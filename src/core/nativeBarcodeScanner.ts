import { createNativeDoor } from './nativeDoor'

export interface NativeBarcodeScanner {
  requestPermissions: () => Promise<{ camera: string }>
  /** Opens a camera view, and resolves when a code was read or the view was closed. */
  scan: (options: {
    formats: string[]
  }) => Promise<{ barcodes: readonly { rawValue?: string | null }[] }>
  stopScan: () => Promise<void>
}

export const [provideNativeBarcodeScanner, getNativeBarcodeScanner] =
  createNativeDoor<NativeBarcodeScanner>()
