import { createNativeDoor } from './nativeDoor'

export interface NativeBarcodeScanner {
  requestPermissions: () => Promise<{ camera: string }>
  /** Shows a camera view of its own until it has read something or is closed. */
  scan: (options: {
    formats: string[]
  }) => Promise<{ barcodes: readonly { rawValue?: string | null }[] }>
  stopScan: () => Promise<void>
}

export const [provideNativeBarcodeScanner, getNativeBarcodeScanner] =
  createNativeDoor<NativeBarcodeScanner>()
