export interface BarcodeScanProgress {
  /** What reads the code. */
  source: string
  attempts: number
}

export interface BarcodeScanResult extends BarcodeScanProgress {
  rawValue: string
  /** Since the scan began. */
  elapsedMs: number
}

export interface ScanOptions {
  /** Shows what the camera sees. */
  videoElement: HTMLVideoElement
  onProgress: (progress: BarcodeScanProgress) => void
}

/** Gives null when it was ended, or closed by the user, without a code. */
export type Scan = (signal: AbortSignal, options: ScanOptions) => Promise<BarcodeScanResult | null>
