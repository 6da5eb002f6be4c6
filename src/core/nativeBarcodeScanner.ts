export interface NativeBarcodeScanner {
  requestPermissions: () => Promise<{ camera: string }>
  /** Shows a camera view of its own until it has read something or is closed. */
  scan: (options: {
    formats: string[]
  }) => Promise<{ barcodes: readonly { rawValue?: string | null }[] }>
  stopScan: () => Promise<void>
}

let loadPlugin: (() => Promise<NativeBarcodeScanner>) | undefined

/** Called by the Android build, which alone carries the plugin. */
export function provideNativeBarcodeScanner(load: () => Promise<NativeBarcodeScanner>): void {
  loadPlugin = load
}

export async function loadNativeBarcodeScanner(): Promise<NativeBarcodeScanner> {
  if (!loadPlugin) throw new Error('This shell reads no barcodes')
  return loadPlugin()
}
