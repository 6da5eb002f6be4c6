export interface BarcodeScanProgress {
  /** The name of the reader, for reports. */
  source: string
  attempts: number
}

export interface BarcodeScanResult extends BarcodeScanProgress {
  rawValue: string
  /** Since the scan began. */
  elapsedMs: number
}

export interface ScanOptions {
  /** Plays the camera's picture. */
  videoElement: HTMLVideoElement
  onProgress: (progress: BarcodeScanProgress) => void
}

/** Resolves to null when the scan was aborted or closed without a code. */
export type Scan = (signal: AbortSignal, options: ScanOptions) => Promise<BarcodeScanResult | null>
